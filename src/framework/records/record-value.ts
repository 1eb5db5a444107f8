import { booleanAttribute, Component, inject, input } from '@angular/core';
import { ConfigService } from '@core/config/config-service';
import { KelNgDateService } from '@framework/dates/date-service';
import { ViewField } from '@framework/fields/view-field/view-field';
import { asText } from '@framework/values/texts';
import { decimalSign, shownNumber } from '@framework/values/typed-number';
import { RecordScreen } from './record-screen';

/** A value under its label. Renders nothing if the screen hides `key`. */
@Component({
  selector: 'record-value',
  imports: [ViewField],
  template: `
    @if (screen().isVisible(key())) {
      <view-field [label]="screen().getLabel(key())" [value]="shown()" [formatted]="formatted()" />
    }
  `,
  styles: ':host { display: contents }',
})
export class RecordValue {
  readonly key = input.required<string>();
  /** The path of the text in the record, if that isn't the key. For example "genero.meaning". */
  readonly path = input<string>();
  /** "number" writes a decimal number in the form of the user's language. */
  readonly type = input<'text' | 'number'>('text');
  /** Replaces the record's value, for instance by a text that the screen composes. */
  readonly value = input<unknown>();
  /** For a date: adds the time that has passed since then. The date itself isn't reformatted. */
  readonly elapsed = input(false, { transform: booleanAttribute });
  /** The value is HTML, or a list of such texts with a paragraph each. */
  readonly formatted = input(false, { transform: booleanAttribute });

  protected readonly screen = inject(RecordScreen).recordScreen;
  readonly #dates = inject(KelNgDateService);
  readonly #config = inject(ConfigService);

  // This is no `computed`, since a record may be changed in place.
  protected shown(): unknown {
    const value = this.value() ?? this.screen().getValue(this.path() ?? this.key());
    if (this.type() === 'number') return shownNumber(value, decimalSign(this.#config));
    const age = this.elapsed() && this.#dates.calculateAge(value);
    return age ? `${asText(value)} (${age.replaceAll(' ', '\u00a0')})` : value;
  }
}
