import { Directive, input, output } from '@angular/core';
import { asText } from '@framework/values/texts';
import { BoxInput } from '../field-input';
import { type ItemMatch, type ItemText } from '../field-values';

/** The base of inputs that offer a few items to choose from. The control gets the item itself. */
@Directive()
export abstract class ChoiceInput extends BoxInput {
  readonly items = input<readonly unknown[] | null>();
  readonly showFunction = input<ItemText>();
  readonly compareFunction = input<ItemMatch>();
  readonly name = input<string>();
  /** The text to show for a value that isn't among the items. */
  readonly heldText = input('');
  readonly chosen = output<unknown>();

  protected readonly matches = (item: unknown, value: unknown): boolean =>
    matchesItem(item, value, this.compareFunction());

  protected textOf(item: unknown): string {
    const show = this.showFunction();
    return asText(show ? show(item) : item);
  }
}

export function matchesItem(
  item: unknown,
  value: unknown,
  compare: ItemMatch = Object.is,
): boolean {
  return value != null && compare(item, value);
}
