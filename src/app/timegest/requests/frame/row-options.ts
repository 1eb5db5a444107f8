import { signal } from '@angular/core';
import { nothingIfUnread } from '@core/http/read-reply';
import { Latest } from '@core/latest';
import type { ItemSource } from '@framework/fields/autocomplete/item-source';

/** What one autocomplete of one row offers: the answer to its latest search. */
export class RowOptions<T> implements ItemSource {
  readonly #items = signal<readonly T[]>([]);
  readonly #searches = new Latest();
  #asked?: { scope: string; text: string };

  readonly offered = this.#items.asReadonly();
  readonly searching = signal(false);
  readonly failed = signal(false);

  /**
   * `scope` is all that the list depends on beside the text. Nothing is read for the question that
   * was asked last, unless that failed. Tells whether a list has arrived.
   */
  async search(scope: string, text: string, read: () => Promise<T[]>): Promise<boolean> {
    const former = this.#asked;
    if (former?.scope === scope && former.text === text) return false;
    // The items of another scope must not be chosen while the new ones are on their way.
    if (former && former.scope !== scope) this.#items.set([]);
    this.#asked = { scope, text };
    const isLatest = this.#searches.begin();
    this.searching.set(true);
    const items = await read().catch(nothingIfUnread);
    if (!isLatest()) return false;
    if (!items) this.#asked = undefined;
    this.#items.set(items ?? []);
    this.failed.set(!items);
    this.searching.set(false);
    return true;
  }
}

/** Gives each row its own, for as long as the row lives. */
export function optionsPerRow<T>(): (row: object) => RowOptions<T> {
  const all = new WeakMap<object, RowOptions<T>>();
  return (row) => {
    const options = all.get(row) ?? new RowOptions<T>();
    all.set(row, options);
    return options;
  };
}
