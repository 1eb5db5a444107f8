import { Directive, ElementRef, inject, input } from '@angular/core';
import {
  type AbstractControl,
  NG_VALIDATORS,
  NG_VALUE_ACCESSOR,
  type ControlValueAccessor,
  type ValidationErrors,
  type Validator,
} from '@angular/forms';
import { ConfigService } from '@core/config/config-service';
import { asText } from '@framework/values/texts';
import { decimalSign, numberError, readTyped, shownNumber } from '@framework/values/typed-number';

/** The pattern whose error message is "Use digits only". */
const DIGITS = '^[0-9]+$';
/** Invisible characters: a phone puts some around a number that is copied from its contacts. */
const UNSEEN = /[\p{Bidi_Control}\u00ad\u200b\u2060\ufeff]/gu;
/** The last refused text of each control. It stays refused when its box is rendered again. */
const refused = new WeakMap<AbstractControl, unknown>();

/**
 * Reads what is typed into a box of one line. Spaces around the text are ignored, because a phone's
 * keyboard adds one after each word that it completes.
 * - `isNumber`: the control gets the number with a decimal point. The browser's own number box
 *   isn't used: the mouse wheel would change its value, and "45,90 €" could become 4590.
 * - `isCode`: the control gets the code, such as an IBAN, without any spaces.
 * - Both: a code of digits alone, such as a tax number.
 *
 * While the user types, the box keeps the text as it is. If the text can't be read, the control
 * gets it as typed, with an error.
 */
@Directive({
  selector: 'input[kelTyped]',
  host: {
    '[attr.inputmode]': "isNumber() ? 'decimal' : null",
    '[attr.autocapitalize]': "isCode() ? 'characters' : null",
    '(input)': 'read()',
    '(change)': 'showRead()',
    '(blur)': 'touch(); isUnfinished && showRead()',
  },
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: TypedInput, multi: true },
    { provide: NG_VALIDATORS, useExisting: TypedInput, multi: true },
  ],
})
export class TypedInput implements ControlValueAccessor, Validator {
  readonly isNumber = input.required<boolean>();
  readonly isCode = input.required<boolean>();

  readonly #box: HTMLInputElement = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  readonly #config = inject(ConfigService);
  #change: (value: unknown) => void = () => {};
  protected touch = () => {};
  protected isUnfinished = false;
  #stored: { value: unknown; shown: string } = { value: '', shown: '' };
  #isRefused = false;

  writeValue(value: unknown): void {
    this.#isRefused = false;
    this.#box.value = this.#shown(value);
    this.#stored = { value, shown: this.#box.value };
  }

  registerOnChange(change: (value: unknown) => void): void {
    this.#change = change;
  }

  registerOnTouched(touch: () => void): void {
    this.touch = touch;
  }

  setDisabledState(isDisabled: boolean): void {
    this.#box.disabled = isDisabled;
  }

  validate(control: AbstractControl): ValidationErrors | null {
    const { value } = control;
    if (this.#isRefused) refused.set(control, value);
    if (!value || refused.get(control) !== value) return null;
    if (this.isCode()) return { pattern: { requiredPattern: DIGITS, actualValue: value } };
    return numberError(asText(value), decimalSign(this.#config));
  }

  protected read(): void {
    const text = this.#text();
    const value = this.#meaningOf(text);
    this.#isRefused = value === undefined;
    this.#change(value ?? text);
  }

  /**
   * When the user has finished typing, the box shows how the text was understood. A user who looks
   * something up in another window hasn't finished: "12," must not become "12" there.
   */
  protected showRead(): void {
    this.isUnfinished = !this.#box.ownerDocument.hasFocus();
    if (this.isUnfinished) return;
    const value = this.#meaningOf(this.#text());
    if (value !== undefined) this.#box.value = this.#shown(value);
  }

  #text(): string {
    const text = this.#box.value;
    // If the user restores the stored text, it stays exactly as it was.
    if (text === this.#stored.shown) return text;
    const seen = text.replace(UNSEEN, '');
    return seen.replace(/\s/g, this.isCode() ? '' : ' ').trim();
  }

  #meaningOf(text: string): unknown {
    // If the user restores the stored text, its value is the stored one.
    if (text === this.#stored.shown) return this.#stored.value;
    if (!text || !this.isNumber()) return text;
    if (this.isCode()) return RegExp(DIGITS).test(text) ? text : undefined;
    return readTyped(text);
  }

  #shown(value: unknown): string {
    const isNumber = this.isNumber() && !this.isCode();
    return isNumber ? shownNumber(value, decimalSign(this.#config)) : asText(value);
  }
}
