import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { ScheduleCell } from './schedule-cells';

/** A day's schedule: its code, and where there is room its name and hours. */
@Component({
  selector: 'schedule-mark',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (cell().mark; as mark) {
      <div
        [class.schedule]="!mark.colour"
        [class.off]="cell().nowork"
        [style.background-color]="mark.colour"
      >
        <b
          >{{ mark.code }}<span> - {{ mark.name }}</span></b
        >
        @for (hours of mark.hours; track $index) {
          <small>{{ hours }}</small>
        }
      </div>
    }
  `,
  styleUrl: './schedule-mark.scss',
})
export class ScheduleMark {
  readonly cell = input.required<ScheduleCell>();
}
