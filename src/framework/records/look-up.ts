import { signal } from '@angular/core';
import { fieldOf } from '@framework/values/field-of';
import { itemText, type ItemText } from '@framework/fields/field-values';
import { asText } from '@framework/values/texts';

export interface LookUpSource<T> {
  /** The names of an item's code and of its description. */
  code: keyof T & string;
  text: keyof T & string;
  /** How an item shows. By default as its description. */
  display?: ItemText<T>;
  /** The items that a typed text or a chosen item leaves. By default by part of the description. */
  filter?(items: readonly T[], value: T | string): T[];
  /** The whole list: read once, by `load` or when the user first types. */
  read?(): Promise<T[]>;
  /** In place of `read`: asked for each typed text. Gives nothing for one that is too short. */
  search?(text: string): Promise<T[]> | undefined;
}

/** A `filter`: the items whose description begins with the typed text, or with the chosen item's. */
export function byStart<T>(text: keyof T & string): LookUpSource<T>['filter'] {
  const folded = (it: unknown) =>
    asText(typeof it === 'string' ? it : fieldOf(it, text)).toLowerCase();
  return (items, value) => items.filter((item) => folded(item).startsWith(folded(value)));
}

/**
 * The list behind one autocomplete, or behind several that choose from the same. Make it in an
 * injection context.
 */
export class LookUp<T = unknown> {
  readonly #items = signal<readonly T[]>([]);
  #request?: Promise<T[]>;

  readonly items = this.#items.asReadonly();
  /** Only a list read by `load` is ever anything but ready. */
  readonly state = signal<'ready' | 'loading' | 'failed'>('ready');
  /** The list that typing asked for is still on its way. */
  readonly searching = signal(false);

  constructor(readonly source: LookUpSource<T>) {}

  readonly display = (item: unknown): string =>
    itemText(item, this.source.display ?? ((it: T) => it[this.source.text]));

  readonly same = (item: unknown, value: unknown): boolean =>
    asText(fieldOf(item, this.source.code)) === asText(fieldOf(value, this.source.code));

  /** Reads the whole list now. Its autocomplete shows once it has come. */
  async load(): Promise<void> {
    this.state.set('loading');
    this.#request = this.source.read?.();
    const items = await this.#request?.catch(() => undefined);
    if (items) this.#items.set(items);
    this.state.set(items ? 'ready' : 'failed');
  }

  /** Until a list has come, the items that its fields start with are all there is to offer. */
  startWith(value: unknown): void {
    const { code } = this.source;
    if (!this.#isItem(value) || this.#items().some((item) => item[code] === value[code])) return;
    this.#items.update((items) => [...items, value]);
  }

  /** What a field offers for its value. */
  offered(value: unknown): readonly T[] {
    const items = this.#items();
    if (!value) return items;
    if (this.source.filter) return this.source.filter(items, value as T | string);
    const folded = (it: unknown) =>
      asText(this.#isItem(it) ? it[this.source.text] : it).toLowerCase();
    return items.filter((item) => folded(item).includes(folded(value)));
  }

  /** After a failed request the list stays as it was, and the next letter asks again. */
  async typed(text: string): Promise<void> {
    const request =
      this.source.search?.(text) ?? (this.#request ? undefined : this.source.read?.());
    if (!request) return;
    this.#request = request;
    this.searching.set(true);
    const items = await request.catch(() => undefined);
    if (request !== this.#request) return;
    this.searching.set(false);
    if (items) this.#items.set(items);
    if (!items?.length) this.#request = undefined;
  }

  /** For a list that depends on another field, when that one changes. */
  clear(): void {
    this.#request = undefined;
    this.searching.set(false);
    this.#items.set([]);
  }

  #isItem(value: unknown): value is T {
    return this.source.code in Object(value);
  }
}
