import { CdkTextareaAutosize } from '@angular/cdk/text-field';
import { Component, computed, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { ConfigService } from '@core/config/config-service';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { asText } from '@framework/values/texts';
import { BoxInput } from '../field-input';
import { asSwitch } from '../field-values';
import { FieldMarks } from '../marks/field-marks';

/** Each type of box brings its own keyboard on the phone. */
export type TextBoxType = 'text' | 'number' | 'textarea' | 'email' | 'tel' | 'password';

/** The browser's own pickers, for an input whose type the server names. */
export type NativeBoxType = 'url' | 'date' | 'time' | 'month' | 'datetime-local';

/** A box of one or more lines, with counter, message and marks. The control gets the typed text. */
@Component({
  selector: 'kel-text-box',
  imports: [
    ReactiveFormsModule,
    MatInputModule,
    CdkTextareaAutosize,
    KelNgValidationMsg,
    FieldMarks,
  ],
  templateUrl: './text-box.html',
  styles: `
    .counter {
      float: right;
      margin-left: var(--kel-space-2);
    }
  `,
})
export class TextBox extends BoxInput {
  readonly type = input<TextBoxType | NativeBoxType>('text');
  readonly maxLength = input(0, { transform: (length: unknown) => Number(length) || 0 });
  /** No more than `maxLength` can be typed. Otherwise the counter only counts. */
  readonly stopAtMax = input(false, { transform: asSwitch('stopAtMax') });
  readonly minRows = input<number>();
  /** "always" unless told otherwise; "never" makes the label a placeholder. */
  readonly floatLabel = input<string>();

  protected readonly limit = computed(() => (this.stopAtMax() && this.maxLength()) || null);
  protected readonly placeholder = computed(() =>
    this.floatLabel() === 'never' ? this.label() : '',
  );

  readonly #config = inject(ConfigService);

  protected counter(): string {
    return `${asText(this.controller().value).length} / ${this.maxLength()}`;
  }

  /** A browser set to English drops the comma from a number box: "12,5" would become 125. */
  protected acceptDecimalComma(event: InputEvent): void {
    if (this.type() !== 'number' || this.#config.getLanguage() === 'en') return;
    if (!event.data || !/^-?\d*,\d*$/.test(event.data)) return;
    // The only way to write at the caret of a number box.
    if (document.execCommand('insertText', false, event.data.replace(',', '.'))) {
      event.preventDefault();
    }
  }
}
