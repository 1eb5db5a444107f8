import { Component, inject, input, output, signal } from '@angular/core';
import { ReactiveFormsModule, type ValidatorFn } from '@angular/forms';
import {
  MAT_AUTOCOMPLETE_DEFAULT_OPTIONS,
  MatAutocompleteModule,
} from '@angular/material/autocomplete';
import { ErrorStateMatcher } from '@angular/material/core';
import { MatInputModule } from '@angular/material/input';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { KelNgValidatorsService } from '@framework/view-config/validation/validators-service';
import { asText } from '@framework/values/texts';
import { SuggestionBox } from '../autocomplete/suggestion-box';
import { validateWith, whileBound } from '../control-binding';
import { FieldInput } from '../field-input';
import { FieldMarks } from '../marks/field-marks';

const LENGTH = 'HH:mm'.length;

/** What leaving the box makes a time of: "9", "17:" and "9:30" too. */
const HOUR_AND_MINUTE = /^(\d{1,2})(?::(\d\d)?)?$/;
/** The expression whose message tells how to write a time. */
const WRITTEN = '^([01][0-9]|2[0-3]):[0-5][0-9]$';

const notATime = (value: unknown) => ({ requiredPattern: WRITTEN, actualValue: value });

const timeOfDay: ValidatorFn = ({ value, dirty }) =>
  // A stored text of another form is left alone.
  dirty && value && !HOUR_AND_MINUTE.test(asText(value)) ? { pattern: notATime(value) } : null;

const HALF_HOURS = Array.from(
  { length: 48 },
  (_, half) => `${String(Math.floor(half / 2)).padStart(2, '0')}:${half % 2 ? '30' : '00'}`,
);

/** A time of day as "HH:mm". It adds the colon itself, so the phone's number keys are enough. */
@Component({
  selector: 'kel-ng-ui-time-autocomplete',
  imports: [
    ReactiveFormsModule,
    MatAutocompleteModule,
    MatInputModule,
    FieldMarks,
    KelNgValidationMsg,
    SuggestionBox,
  ],
  providers: [
    { provide: MAT_AUTOCOMPLETE_DEFAULT_OPTIONS, useValue: { overlayPanelClass: 'kel-times' } },
  ],
  templateUrl: './time-autocomplete.html',
})
export class KelNgUiTimeAutocomplete extends FieldInput {
  /** Accepted, without effect. */
  readonly allowKeyboardTimeChange = input<unknown>();
  /** Accepted, without effect. */
  readonly valor = input<unknown>();
  /** On leaving the box, and on Enter. */
  readonly valueChange = output<string>();
  /** After every key. */
  readonly valueUpChange = output<string>();

  protected readonly suggestions = signal<readonly string[]>([]);
  /** Why a text has gone. It stands under the box until the next change. */
  protected readonly notice = signal('');
  protected readonly errorState: ErrorStateMatcher = {
    isErrorState: (control, form) =>
      !!this.notice() || this.#usualErrors.isErrorState(control, form),
  };
  readonly #usualErrors = inject(ErrorStateMatcher);
  /** A colon that the user has erased does not come back. */
  #colonAdded = false;
  protected typed = false;

  constructor() {
    super();
    whileBound(this.controller, (control) => {
      const rule = validateWith(control, timeOfDay);
      rule.add(control.valueChanges.subscribe(() => this.#tidy()));
      return rule;
    });
  }

  /** A lone hour that was typed is a full one. */
  protected finish(): void {
    const [, hour, minute = '00'] = HOUR_AND_MINUTE.exec(this.text()) ?? [];
    const time = `${hour?.padStart(2, '0')}:${minute}`;
    if (this.typed && hour && time !== this.text()) this.controller().setValue(time);
    this.typed = false;
    this.valueChange.emit(this.text());
  }

  protected text(): string {
    return asText(this.controller().value);
  }

  /** Typing over the whole text empties the box too, though the control never hears of it. */
  protected noteOverwriting({ selectionStart, selectionEnd, value }: HTMLInputElement): void {
    if (selectionStart === 0 && selectionEnd === value.length) this.#colonAdded = false;
  }

  #tidy(): void {
    const text = this.text();
    const [hour, minute] = text.split(':');
    const hasColon = text.includes(':');
    this.notice.set('');
    if (!text) return this.#startOver();
    if (!hasColon && Number.isNaN(Number(text))) return this.#refuse(text);
    // The user's own colon, typed after ours.
    if (text.includes('::')) return this.controller().setValue(text.replace('::', ':'));
    if (text.length > LENGTH) {
      this.controller().setValue(text.slice(0, LENGTH));
      return this.#startOver();
    }
    if (parseInt(hour) > 24 || parseInt(minute) > 59) return this.#refuse(text);
    if (hour.length === 2 && !hasColon && !this.#colonAdded) {
      this.controller().setValue(`${text}:`, { emitEvent: false });
      this.#colonAdded = true;
    }
    this.suggestions.set(HALF_HOURS.filter((time) => time.includes(text)));
  }

  #refuse(text: string): void {
    this.controller().setValue('');
    const message = KelNgValidatorsService.getValidatorErrorMessage('pattern', notATime(text));
    this.notice.set(message ?? '');
  }

  #startOver(): void {
    this.#colonAdded = false;
    this.suggestions.set([]);
  }
}
