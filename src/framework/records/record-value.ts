import { Component, inject, input } from '@angular/core';
import { ViewField } from '@framework/fields/view-field/view-field';
import { RecordScreen } from './record-screen';

/** A value under its label, while its key is visible. */
@Component({
  selector: 'record-value',
  imports: [ViewField],
  template: `
    @if (screen().isVisible(key())) {
      <view-field
        [label]="screen().getLabel(key())"
        [value]="value() ?? screen().getValue(path() ?? key())"
      />
    }
  `,
  styles: ':host { display: contents }',
})
export class RecordValue {
  readonly key = input.required<string>();
  /** Where the record keeps the text, when not under the key: "genero.meaning". */
  readonly path = input<string>();
  /** A text that the screen puts together itself. */
  readonly value = input<unknown>();

  protected readonly screen = inject(RecordScreen).recordScreen;
}
