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

/** On a phone, "number", "email" and "tel" open a keyboard of their own. */
export type TextBoxType = 'text' | 'number' | 'textarea' | 'email' | 'tel' | 'password';

/** More of the browser's input types, for a field whose type comes from the server. */
export type NativeBoxType = 'url' | 'date' | 'time' | 'month' | 'datetime-local';

/** A text box of one or more lines, with counter, error message and marks. */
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
    /* Chromium 138, the last version for Android 8 and 9, accepts no typing in an empty box that was first
       rendered disabled or in a closed step. This rule has no visible effect, but makes it render the box
       again. Remove it once Android 9 is no longer supported. */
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
  /** Only for the counter. A longer text isn't cut off: the form's own validator refuses it. */
  readonly maxLength = input(0, { transform: (length: unknown) => Number(length) || 0 });
  /** For an IBAN or a tax number: spaces in it are ignored. */
  readonly isCode = input(false, { transform: asSwitch('isCode') });
  readonly minRows = input<number>();
  /** The `autocomplete` attribute: which of the user's own data the browser may fill in. */
  readonly autofill = input('off');
  /** "always" by default; "never" shows the label as a placeholder. */
  readonly floatLabel = input<string>();

  protected readonly placeholder = computed(() =>
    this.floatLabel() === 'never' ? this.label() : '',
  );
  /**
   * A random name, so that browsers don't suggest what was typed before in a box of the same name,
   * perhaps by another user.
   */
  protected readonly name = `box-${Math.random()}`;
  /**
   * The `autocomplete` attribute of a password box, which here is never for the sign-in. For
   * "new-password", Chromium would offer to save the value. For "one-time-code", Firefox would fill
   * in the sign-in password.
   */
  protected readonly secretKind = inject(Platform).BLINK ? 'one-time-code' : 'new-password';

  constructor() {
    super();
    requireValue(this.controller, this.required);
  }

  /**
   * The message for a text that isn't a number. It replaces the one for the view's pattern, which
   * says less.
   */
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
