import { Component, input, output, signal } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatInputModule } from '@angular/material/input';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { asText } from '@framework/values/texts';
import { SuggestionBox } from '../autocomplete/suggestion-box';
import { whileBound } from '../control-binding';
import { FieldInput } from '../field-input';
import { FieldMarks } from '../marks/field-marks';

const LENGTH = 'HH:mm'.length;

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
  /** A colon that the user has erased does not come back. */
  #colonAdded = false;

  constructor() {
    super();
    whileBound(this.controller, (control) => control.valueChanges.subscribe(() => this.#tidy()));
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
    if (!text) return this.#startOver();
    if (!hasColon && Number.isNaN(Number(text))) return this.controller().setValue('');
    // The user's own colon, typed after ours.
    if (text.includes('::')) return this.controller().setValue(text.replace('::', ':'));
    if (text.length > LENGTH) {
      this.controller().setValue(text.slice(0, LENGTH));
      return this.#startOver();
    }
    if (parseInt(hour) > 24 || parseInt(minute) > 59) return this.controller().setValue('');
    if (hour.length === 2 && !hasColon && !this.#colonAdded) {
      this.controller().setValue(`${text}:`, { emitEvent: false });
      this.#colonAdded = true;
    }
    this.suggestions.set(HALF_HOURS.filter((time) => time.includes(text)));
  }

  #startOver(): void {
    this.#colonAdded = false;
    this.suggestions.set([]);
  }
}
