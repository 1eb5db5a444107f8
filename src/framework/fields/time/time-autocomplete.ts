import { Component, DestroyRef, inject, input, output, signal, viewChild } from '@angular/core';
import { ReactiveFormsModule, type ValidatorFn } from '@angular/forms';
import {
  MAT_AUTOCOMPLETE_DEFAULT_OPTIONS,
  MatAutocompleteModule,
} from '@angular/material/autocomplete';
import { MatInputModule } from '@angular/material/input';
import { AwaitedSuggestions } from '@core/awaited-suggestions';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { asText } from '@framework/values/texts';
import { readTypedTime, timeError } from '@framework/values/typed-time';
import { SuggestionBox } from '../autocomplete/suggestion-box';
import { validateWith, whileBound } from '../control-binding';
import { FieldInput } from '../field-input';
import { FieldMarks } from '../marks/field-marks';

const timeOfDay: ValidatorFn = ({ value, dirty }) =>
  // A stored text in another format isn't refused.
  dirty && value && !readTypedTime(asText(value)) ? timeError(value) : null;

const TYPING_PAUSE_MS = 400;

const HALF_HOURS = Array.from(
  { length: 48 },
  (_, half) => `${String(Math.floor(half / 2)).padStart(2, '0')}:${half % 2 ? '30' : '00'}`,
);

/**
 * A time of day. The control gets the time at once, while the box keeps the text as typed until the
 * user leaves it. The colon is added automatically, so that a phone's number keys are enough.
 */
@Component({
  selector: 'kel-ng-ui-time-autocomplete',
  imports: [
    AwaitedSuggestions,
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
  /** Has no effect, but the templates of an organisation's own screens may set it. */
  readonly allowKeyboardTimeChange = input<unknown>();
  /** Has no effect, but the templates of an organisation's own screens may set it. */
  readonly valor = input<unknown>();
  /** Emits when the user leaves the box, and on Enter. */
  readonly valueChange = output<string>();
  /** Emits after every key. */
  readonly valueUpChange = output<string>();

  private readonly box = viewChild.required(SuggestionBox);
  /** What the user is typing. The control holds the time that it means. */
  readonly #typed = signal('');
  protected readonly meant = () => readTypedTime(this.#typed());
  #pause?: ReturnType<typeof setTimeout>;

  constructor() {
    super();
    inject(DestroyRef).onDestroy(() => clearTimeout(this.#pause));
    whileBound(this.controller, (control) => {
      // Replaces the callback of `[formControl]`, which would write the bare text into the control.
      this.box().trigger.registerOnChange((text: string) => this.#take(text));
      return validateWith(control, timeOfDay);
    });
  }

  /**
   * The half hours that begin with the text, or have one digit before it. A whole time gets none:
   * the list would cover the next field.
   */
  protected suggestions(): string[] {
    const text = this.#typed();
    if (!text || text === this.meant()) return [];
    return HALF_HOURS.filter((time) => [0, 1].includes(time.indexOf(text)));
  }

  protected markTime(press: Event): void {
    if (!this.#typed() && readTypedTime(asText(this.controller().value)))
      this.box().marking.mark(press);
  }

  protected addColon(key: Event, box: HTMLInputElement): void {
    const { inputType, data } = key as InputEvent;
    const isDigit = inputType === 'insertText' && /^\d$/.test(data ?? '');
    if (isDigit && /^([01]\d|2[0-4])$/.test(box.value)) box.value += ':';
  }

  /** Ignores a separator that the user types right after the automatic colon. */
  protected skipSeparator(key: InputEvent, { value, selectionStart }: HTMLInputElement): void {
    const isAtColon = selectionStart === value.length && value.endsWith(':');
    if (isAtColon && /^[:.,h ]$/i.test(key.data ?? '')) key.preventDefault();
  }

  protected leave(box: HTMLInputElement): void {
    // The user may only have switched to another window.
    if (!this.box().marking.isIn()) this.finish(box);
  }

  /** Shows how the typed text was understood, and reports the time. */
  protected finish(box: HTMLInputElement): void {
    clearTimeout(this.#pause);
    const time = asText(this.controller().value);
    if (this.#typed() && time !== box.value) this.controller().setValue(time);
    this.#typed.set('');
    this.valueChange.emit(time);
  }

  #take(text: string): string {
    this.#typed.set(text);
    const time = readTypedTime(text);
    this.controller().markAsDirty();
    const hold = (emitEvent: boolean) =>
      this.controller().setValue(time ?? text, { emitModelToViewChange: false, emitEvent });
    // `valueChanges` emits at once for "09:30", but for "9" only after a pause, as more digits may
    // follow. It can't wait until the user leaves the box: a request sent only then would disable
    // the save button in the middle of the click on it.
    const isWhole = !text || text === time;
    hold(isWhole);
    clearTimeout(this.#pause);
    if (!isWhole) this.#pause = setTimeout(() => hold(true), TYPING_PAUSE_MS);
    return text;
  }
}
