import { CdkTextareaAutosize } from '@angular/cdk/text-field';
import { Component, computed, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { KelNgValidationMsg } from '../../views/validation/kel-ng-validation-msg';
import { BoxInput } from '../field-input';
import { asFlag, asText } from '../field-values';
import { FieldMarks } from '../marks/field-marks';

/** Each brings its own keyboard on the phone. */
export type TextBoxType = 'text' | 'number' | 'textarea' | 'email' | 'tel' | 'password';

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
})
export class TextBox extends BoxInput {
  readonly type = input<TextBoxType>('text');
  readonly maxLength = input(0, { transform: (length: unknown) => Number(length) || 0 });
  /** No more than `maxLength` can be typed. Otherwise the counter only counts. */
  readonly stopAtMax = input(false, { transform: asFlag });
  readonly minRows = input<number>();
  /** "always" unless told otherwise; "never" makes the label a placeholder. */
  readonly floatLabel = input<string>();

  protected readonly limit = computed(() => (this.stopAtMax() && this.maxLength()) || null);
  protected readonly placeholder = computed(() =>
    this.floatLabel() === 'never' ? this.label() : '',
  );

  protected length(): number {
    return asText(this.controller().value).length;
  }
}
