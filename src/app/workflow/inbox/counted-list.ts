import { Component, input, output } from '@angular/core';
import { MatIcon } from '@angular/material/icon';

/** A list to choose a row from. Each row shows how many requests wait in it. */
@Component({
  selector: 'counted-list',
  imports: [MatIcon],
  template: `
    <ul class="kel-card">
      @for (row of rows(); track $index) {
        <li>
          <button
            type="button"
            [attr.aria-current]="row === chosen() || null"
            (click)="choose.emit(row)"
          >
            <b>{{ row.count ?? row.nrActivities }}</b>
            <span>{{ row.name }}</span>
            @if (!chosen() || row === chosen()) {
              <mat-icon>chevron_right</mat-icon>
            }
          </button>
        </li>
      }
    </ul>
  `,
  styleUrl: './counted-list.scss',
})
export class CountedList<Row extends { name: string; count?: number; nrActivities?: number }> {
  readonly rows = input.required<readonly Row[]>();
  readonly chosen = input<Row>();
  readonly choose = output<Row>();
}
