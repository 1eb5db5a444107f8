import { Pipe, type PipeTransform } from '@angular/core';
import { fieldOf } from '@framework/values/field-of';

export interface SelectOption {
  code: string | number;
  value: string;
}

/** Finds an option by its text or code, or by an object with its code. 1 and "1" are the same. */
export function findOption(
  options: readonly SelectOption[],
  value: unknown,
): SelectOption | undefined {
  const code = fieldOf(value, 'code') ?? value;
  if (code == null) return undefined;
  return options.find((option) => String(option.code) === String(code) || option.value === value);
}

abstract class OptionPipe {
  protected options: readonly SelectOption[] = [];

  /** Sets the options if the pipe is created in code. In a template, they're its argument. */
  over(options: readonly SelectOption[]): this {
    this.options = options;
    return this;
  }
}

@Pipe({ name: 'selector' })
export class OptionTextPipe extends OptionPipe implements PipeTransform {
  transform(value: unknown, options = this.options): string {
    return findOption(options, value)?.value ?? '';
  }
}

@Pipe({ name: 'selectorInternal' })
export class OptionCodePipe extends OptionPipe implements PipeTransform {
  transform(value: unknown, options = this.options): string | number {
    return findOption(options, value)?.code ?? '';
  }
}
