import { Pipe, type PipeTransform } from '@angular/core';
import { fieldOf } from '@framework/values/field-of';

export interface SelectOption {
  code: string | number;
  value: string;
}

/** The option that `value` is, reads as, or has the code of. Servers send a code as 1 or as "1". */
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

  /** For a pipe that is handed on as an object. A template gives the list as the argument. */
  over(options: readonly SelectOption[]): this {
    this.options = options;
    return this;
  }
}

@Pipe({ name: 'selector' })
export class SelectorPipe extends OptionPipe implements PipeTransform {
  transform(value: unknown, options = this.options): string {
    return findOption(options, value)?.value ?? '';
  }
}

@Pipe({ name: 'selectorInternal' })
export class SelectorInternalPipe extends OptionPipe implements PipeTransform {
  transform(value: unknown, options = this.options): string | number {
    return findOption(options, value)?.code ?? '';
  }
}
