import { untracked, signal } from '@angular/core';
import type { ItemSource } from '@framework/fields/autocomplete/item-source';
import { fieldOf } from '@framework/values/field-of';
import { itemText, type ItemText } from '@framework/fields/field-values';
import { filterByText, asText } from '@framework/values/texts';
import { Latest } from '@core/latest';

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
  const textOf = (it: unknown) => (typeof it === 'string' ? it : fieldOf(it, text));
  return (items, value) => filterByText(items, textOf(value), textOf, 'startsWith');
}

/**
 * The list behind one autocomplete, or behind several that choose from the same. Make it in an
 * injection context.
 */
export class LookUp<T = unknown> implements ItemSource {
  readonly #items = signal<readonly T[]>([]);
  readonly #requests = new Latest();
  /** A list has come or is on its way, so typing need not read it. */
  #asked = false;

  readonly items = this.#items.asReadonly();
  /** Only a list read by `load` is ever anything but ready. */
  readonly state = signal<'ready' | 'loading' | 'failed'>('ready');
  /** The list that typing asked for is still on its way. */
  readonly searching = signal(false);
  readonly failed = signal(false);

  constructor(readonly source: LookUpSource<T>) {}

  readonly display = (item: unknown): string =>
    itemText(item, this.source.display ?? ((it: T) => it[this.source.text]));

  readonly same = (item: unknown, value: unknown): boolean =>
    asText(fieldOf(item, this.source.code)) === asText(fieldOf(value, this.source.code));

  /** Reads the whole list now. Its autocomplete shows once it has come. */
  async load(): Promise<void> {
    this.state.set('loading');
    const isLatest = this.#requests.begin();
    this.#asked = true;
    this.searching.set(false);
    const items = await this.source.read?.().catch(() => undefined);
    if (!isLatest()) return;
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
    const textOf = (it: unknown) => (this.#isItem(it) ? it[this.source.text] : it);
    return filterByText(items, textOf(value), textOf);
  }

  /** After a failed request the list stays as it was, and the next letter asks again. */
  async typed(text: string): Promise<void> {
    const request = this.source.search?.(text) ?? (this.#asked ? undefined : this.source.read?.());
    if (!request) return;
    const isLatest = this.#requests.begin();
    this.#asked = true;
    this.searching.set(true);
    this.failed.set(false);
    const items = await request.catch(() => undefined);
    if (!isLatest()) return;
    this.#stopWaiting();
    this.failed.set(!items);
    if (items) this.#items.set(items);
    if (!items?.length) this.#asked = false;
  }

  /** For a list that depends on another field, when that one changes. */
  clear(): void {
    this.#requests.drop();
    this.#asked = false;
    this.#stopWaiting();
    this.failed.set(false);
    this.#items.set([]);
  }

  /** Also for a `load` that was overtaken, and will never say that it has ended. */
  #stopWaiting(): void {
    this.searching.set(false);
    if (untracked(this.state) === 'loading') this.state.set('ready');
  }

  #isItem(value: unknown): value is T {
    return this.source.code in Object(value);
  }
}
