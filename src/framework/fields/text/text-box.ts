import { CdkTextareaAutosize } from '@angular/cdk/text-field';
import { Component, computed, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { asText } from '@framework/values/texts';
import { BoxInput } from '../field-input';
import { asSwitch } from '../field-values';
import { FieldMarks } from '../marks/field-marks';
import { NumberInput } from './number-input';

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
    NumberInput,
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

  protected counter(): string {
    return `${asText(this.controller().value).length} / ${this.maxLength()}`;
  }
}
