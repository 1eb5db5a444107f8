import { Platform } from '@angular/cdk/platform';
import { CdkTextareaAutosize } from '@angular/cdk/text-field';
import { Component, computed, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { KelNgValidatorsService } from '@framework/view-config/validation/validators-service';
import { asText } from '@framework/values/texts';
import { requireValue } from '../control-binding';
import { BoxInput } from '../field-input';
import { asSwitch } from '../field-values';
import { FieldMarks } from '../marks/field-marks';
import { TypedInput } from './typed-input';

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
    TypedInput,
  ],
  templateUrl: './text-box.html',
  styles: `
    /* In Chromium 138, the last for Android 8 and 9, nobody can type in an empty box that was first drawn
       locked, or in a closed step. This shows nowhere, but draws it anew. */
    textarea:focus {
      orphans: 1;
    }

    .counter {
      float: right;
      margin-left: var(--kel-space-2);
    }
  `,
})
export class TextBox extends BoxInput {
  readonly type = input<TextBoxType | NativeBoxType>('text');
  /** For the counter, which only counts: what is longer stays, and the form's own rule refuses it. */
  readonly maxLength = input(0, { transform: (length: unknown) => Number(length) || 0 });
  /** An IBAN, a tax number: blanks don't count. */
  readonly isCode = input(false, { transform: asSwitch('isCode') });
  readonly minRows = input<number>();
  /** Which of the user's own data it takes, as a value of the `autocomplete` attribute. */
  readonly autofill = input('off');
  /** "always" unless told otherwise; "never" makes the label a placeholder. */
  readonly floatLabel = input<string>();

  protected readonly placeholder = computed(() =>
    this.floatLabel() === 'never' ? this.label() : '',
  );
  /**
   * Unless that is "off", a browser offers what was typed before under the same name, perhaps by somebody
   * else. So none comes back.
   */
  protected readonly name = `box-${Math.random()}`;
  /**
   * A masked box is never about the sign-in. But Chromium would offer to keep a "new-password" for it,
   * and Firefox would fill the sign-in's own into a "one-time-code".
   */
  protected readonly secretKind = inject(Platform).BLINK ? 'one-time-code' : 'new-password';

  constructor() {
    super();
    requireValue(this.controller, this.required);
  }

  /** What is no number may break the view's own pattern too, which says less about it. */
  protected unreadable(): string {
    const isNone = this.controller().hasError('number');
    return (isNone && KelNgValidatorsService.getValidatorErrorMessage('number')) || '';
  }

  protected limit(): string | undefined {
    const requiredLength = this.maxLength();
    return KelNgValidatorsService.getValidatorErrorMessage('maxlength', { requiredLength });
  }

  protected counter(): string {
    return `${asText(this.controller().value).length} / ${this.maxLength()}`;
  }
}
