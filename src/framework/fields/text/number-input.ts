import { Directive, ElementRef, inject } from '@angular/core';
import {
  NG_VALIDATORS,
  NG_VALUE_ACCESSOR,
  type ControlValueAccessor,
  type Validator,
} from '@angular/forms';
import { ConfigService } from '@core/config/config-service';
import { decimalSign, readTyped, shownNumber } from '@framework/values/typed-number';

/**
 * A text box that holds one number. The browser's own number box would turn with the mouse wheel,
 * and drop the separators of other countries than its own: "45,90 €" would become 4590.
 *
 * The control gets the number with a decimal point, or a text that is none as it was typed, which is
 * refused.
 */
@Directive({
  selector: 'input[kelNumber]',
  host: {
    inputmode: 'decimal',
    '(input)': 'read()',
    '(change)': 'showRead()',
    '(blur)': 'touch()',
  },
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: NumberInput, multi: true },
    { provide: NG_VALIDATORS, useExisting: NumberInput, multi: true },
  ],
})
export class NumberInput implements ControlValueAccessor, Validator {
  readonly #box: HTMLInputElement = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  readonly #config = inject(ConfigService);
  #change: (text: string) => void = () => {};
  protected touch = () => {};
  #isRefused = false;

  writeValue(value: unknown): void {
    this.#isRefused = false;
    this.#box.value = shownNumber(value, decimalSign(this.#config));
  }

  registerOnChange(change: (text: string) => void): void {
    this.#change = change;
  }

  registerOnTouched(touch: () => void): void {
    this.touch = touch;
  }

  setDisabledState(isDisabled: boolean): void {
    this.#box.disabled = isDisabled;
  }

  validate(): { number: true } | null {
    return this.#isRefused ? { number: true } : null;
  }

  protected read(): void {
    const text = this.#box.value.trim();
    const number = readTyped(text, decimalSign(this.#config));
    this.#isRefused = !!text && number === undefined;
    this.#change(number ?? text);
  }

  /** Once typing has ended, the box shows what it was understood as. */
  protected showRead(): void {
    const sign = decimalSign(this.#config);
    const number = readTyped(this.#box.value, sign);
    if (number !== undefined) this.#box.value = shownNumber(number, sign);
  }
}
