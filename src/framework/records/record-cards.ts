import { Component, input } from '@angular/core';
import { asText } from '@framework/values/texts';

/** Cards in rows that wrap, or the text `noData` if there are none. */
@Component({
  selector: 'record-cards',
  template: `
    <ng-content />
    @if (empty()) {
      <h2 class="kel-no-data kel-state">{{ noData() }}</h2>
    }
  `,
  styleUrl: './record-cards.scss',
})
export class RecordCards {
  readonly empty = input.required<boolean>();
  readonly noData = input('', { transform: asText });
}
