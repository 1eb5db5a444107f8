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

/** The expression whose message asks for digits. */
const DIGITS = '^[0-9]+$';
/** A phone puts marks of direction around a number from its contacts. */
const UNSEEN = /[\p{Bidi_Control}\u00ad\u200b\u2060\ufeff]/gu;
/** Of each control, the text that was refused last. It stays so when its box is drawn anew. */
const refused = new WeakMap<AbstractControl, unknown>();

/**
 * A box of one line. Blanks around its text don't count, since a phone's keyboard adds one to each word
 * that it completes. It may hold one number, or one code, in which no blanks count: an IBAN, or a tax
 * number, which has digits alone. The browser's own number box would turn with the mouse wheel, and
 * drop the separators of other countries than its own: "45,90 €" would become 4590.
 *
 * The box keeps the text as it is typed. The control gets the code, or the number with a decimal
 * point, or a text that is none as it was typed, which is refused.
 */
@Directive({
  selector: 'input[kelTyped]',
  host: {
    '[attr.inputmode]': "isNumber() ? 'decimal' : null",
    '[attr.autocapitalize]': "isCode() ? 'characters' : null",
    '(input)': 'read()',
    '(change)': 'showRead()',
    '(blur)': 'touch()',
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

  /** Once typing has ended, the box shows what it was understood as. */
  protected showRead(): void {
    const value = this.#meaningOf(this.#text());
    if (value !== undefined) this.#box.value = this.#shown(value);
  }

  #text(): string {
    const text = this.#box.value;
    // What is stored stays as it is once the user has come back to it.
    if (text === this.#stored.shown) return text;
    const seen = text.replace(UNSEEN, '');
    return seen.replace(/\s/g, this.isCode() ? '' : ' ').trim();
  }

  #meaningOf(text: string): unknown {
    // A stored number that the user has come back to needs no reading.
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
