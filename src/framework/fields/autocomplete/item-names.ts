import { isRecord } from '@core/is-record';
import { fieldOf } from '@framework/values/field-of';
import { asText, filterByText, folded } from '@framework/values/texts';
import { isEmpty, itemText } from '../field-values';
import type { LookUpInput } from './look-up-input';

/** The names and codes of a look-up's items, and the item that a value or a typed text means. */
export class ItemNames {
  constructor(private readonly field: LookUpInput) {}

  /** The text that the box shows for a value. */
  readonly display = (value: unknown) =>
    itemText(value, this.field.displayFn() ?? this.field.showFunction());

  textOf(item: unknown): string {
    return itemText(item, this.field.showFunction());
  }

  /** A whole item, as opposed to a text or a record that only has its code. */
  isComplete(value: unknown): boolean {
    return this.descriptionOf(value) != null;
  }

  /** The code as a text: servers send the same code sometimes as a number, sometimes as a text. */
  codeOf(value: unknown): string {
    return asText(isRecord(value) ? fieldOf(value, this.field.valueValidator()) : value);
  }

  /**
   * Identifies an item in `@for`. Each search returns new objects, but an option that stays in the
   * list must keep its element.
   */
  keyOf(item: unknown): string {
    return `${this.codeOf(item)} ${this.textOf(item)}`;
  }

  sameCode(item: unknown, value: unknown): boolean {
    return this.codeOf(value) !== '' && this.codeOf(item) === this.codeOf(value);
  }

  /**
   * The item that `value` means, by its code or by one of its texts. Case and accents are ignored.
   * `undefined` if several items match.
   */
  meantBy(value: unknown, items: readonly unknown[]): unknown {
    const wanted = folded(this.codeOf(value)).trim();
    if (!wanted) return undefined;
    const isMeant = (name: unknown) => folded(name).trim() === wanted;
    const byCode = items.filter((item) => isMeant(this.codeOf(item)));
    // A set, because these names are mostly identical, and there may be thousands of items.
    const namesOf = (item: unknown) =>
      new Set(
        [this.descriptionOf(item), this.textOf(item), this.display(item)].flatMap((name) => [
          name,
          withoutCode(asText(name), this.codeOf(item)),
        ]),
      );
    const named = byCode.length ? byCode : items.filter((item) => [...namesOf(item)].some(isMeant));
    return new Set(named.map((item) => this.keyOf(item))).size === 1 ? named[0] : undefined;
  }

  descriptionOf(item: unknown): unknown {
    return fieldOf(item, this.field.descValidator());
  }

  /**
   * The items that match a typed text, or a record that only has its code. For an empty value or a
   * whole item, all items.
   */
  matching(items: readonly unknown[], value: unknown): readonly unknown[] {
    if (isEmpty(value) || this.isComplete(value)) return items;
    if (isRecord(value)) return items.filter((item) => this.sameCode(item, value));
    return filterByText(items, value, (item) => this.descriptionOf(item));
  }
}

/** Many servers write "40 - Illness", but people type only the name. */
const withoutCode = (text: string, code: string) =>
  text.startsWith(code) ? text.slice(code.length).replace(/^\s*-\s*/, '') : text;
