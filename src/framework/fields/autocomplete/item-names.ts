import { isRecord } from '@core/is-record';
import { fieldOf } from '@framework/values/field-of';
import { asText, filterByText, folded } from '@framework/values/texts';
import { isEmpty, itemText } from '../field-values';
import type { LookUpInput } from './look-up-input';

/** How the items of a look-up are called, and which of them a value or a typed text means. */
export class ItemNames {
  constructor(private readonly field: LookUpInput) {}

  /** In the box. */
  readonly display = (value: unknown) =>
    itemText(value, this.field.displayFn() ?? this.field.showFunction());

  textOf(item: unknown): string {
    return itemText(item, this.field.showFunction());
  }

  /** A whole item, as opposed to a text or a record that only has its code. */
  isComplete(value: unknown): boolean {
    return this.descriptionOf(value) != null;
  }

  /** Codes are compared as texts, since servers send one code now as a number, now as a text. */
  codeOf(value: unknown): string {
    return asText(isRecord(value) ? fieldOf(value, this.field.valueValidator()) : value);
  }

  /** Each search brings new objects. An option that stays in the list keeps its element by this. */
  keyOf(item: unknown): string {
    return `${this.codeOf(item)} ${this.textOf(item)}`;
  }

  sameCode(item: unknown, value: unknown): boolean {
    return this.codeOf(value) !== '' && this.codeOf(item) === this.codeOf(value);
  }

  /** By its code or a text that it shows, whatever case and accents. It must be the only one. */
  meantBy(value: unknown, items: readonly unknown[]): unknown {
    const wanted = folded(this.codeOf(value)).trim();
    if (!wanted) return undefined;
    const isMeant = (name: unknown) => folded(name).trim() === wanted;
    const byCode = items.filter((item) => isMeant(this.codeOf(item)));
    // Mostly one and the same, and there may be thousands of items.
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

  /** The items that the value leaves: all, unless it is a text or a bare record. */
  matching(items: readonly unknown[], value: unknown): readonly unknown[] {
    if (isEmpty(value) || this.isComplete(value)) return items;
    if (isRecord(value)) return items.filter((item) => this.sameCode(item, value));
    return filterByText(items, value, (item) => this.descriptionOf(item));
  }
}

/** Many servers write "40 - Illness", of which people type the name. */
const withoutCode = (text: string, code: string) =>
  text.startsWith(code) ? text.slice(code.length).replace(/^\s*-\s*/, '') : text;
