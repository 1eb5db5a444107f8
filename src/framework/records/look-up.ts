import { signal } from '@angular/core';
import { Suggestions } from '@framework/fields/autocomplete/suggestions';
import type { LookUpSource } from '@framework/fields/field/field-records';
import { itemText } from '@framework/fields/field-values';
import { fieldOf } from '@framework/values/field-of';
import { filterByText, asText } from '@framework/values/texts';

/**
 * Picks the items that match a typed text or the chosen item. By default those whose description
 * contains it.
 */
type Filter<T> = (items: readonly T[], value: T | string) => T[];

/**
 * Picks the items whose description begins with the typed text, or with the chosen item's
 * description.
 */
export function byStart<T>(text: keyof T & string): Filter<T> {
  const textOf = (it: unknown) => (typeof it === 'string' ? it : fieldOf(it, text));
  return (items, value) => filterByText(items, textOf(value), textOf, 'startsWith');
}

/**
 * The list behind one field, or several with the same choices. If the source has `read`, the whole
 * list is read once: by `load`, or when an autocomplete first needs it. A drop-down list always
 * needs `load`. An autocomplete reads the list again whenever `scope` changes. If the source has
 * `search`, that is called for each typed text.
 */
export class LookUp<T = unknown> extends Suggestions<T> {
  readonly #isLoaded = signal(false);

  constructor(readonly source: LookUpSource<T> & { filter?: Filter<T> }) {
    super({
      scope: source.scope,
      isWhole: () => !source.search,
      narrow: (items, value) => (value ? this.#filter(items, value as T | string) : items),
      read: (value) => {
        if (source.search) return typeof value === 'string' ? source.search(value, '') : undefined;
        return source.read?.();
      },
    });
  }

  readonly display = (item: unknown): string =>
    itemText(item, this.source.show ?? ((it: T) => it[this.source.text]));

  readonly same = (item: unknown, value: unknown): boolean =>
    asText(fieldOf(item, this.source.code)) === asText(fieldOf(value, this.source.code));

  /** Reads the whole list now. Meanwhile, `record-field` shows a spinner in place of an autocomplete. */
  load(): Promise<void> {
    this.#isLoaded.set(true);
    return this.ask('');
  }

  /** Always "ready", unless the list is read by `load`. */
  state(): 'ready' | 'loading' | 'failed' {
    if (!this.#isLoaded()) return 'ready';
    return this.searching() ? 'loading' : this.failed() ? 'failed' : 'ready';
  }

  #filter(items: readonly T[], value: T | string): readonly T[] {
    const { filter, text } = this.source;
    const textOf = (it: unknown) => (typeof it === 'string' ? it : fieldOf(it, text));
    return filter ? filter(items, value) : filterByText(items, textOf(value), textOf);
  }
}
