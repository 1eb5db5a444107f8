import { signal } from '@angular/core';
import { Suggestions } from '@framework/fields/autocomplete/suggestions';
import type { LookUpSource } from '@framework/fields/field/field-records';
import { itemText } from '@framework/fields/field-values';
import { fieldOf } from '@framework/values/field-of';
import { filterByText, asText } from '@framework/values/texts';

/** The items that a typed text or a chosen item leaves. By default by part of the description. */
type Filter<T> = (items: readonly T[], value: T | string) => T[];

/** Those whose description begins with the typed text, or with the chosen item's. */
export function byStart<T>(text: keyof T & string): Filter<T> {
  const textOf = (it: unknown) => (typeof it === 'string' ? it : fieldOf(it, text));
  return (items, value) => filterByText(items, textOf(value), textOf, 'startsWith');
}

/**
 * The list behind one autocomplete, or behind several that choose from the same. A whole one is read once,
 * by `load` or when its field first asks, and a search only asks for typed texts.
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

  /** Reads the whole list now. Its autocomplete shows once it has come. */
  load(): Promise<void> {
    this.#isLoaded.set(true);
    return this.ask('');
  }

  /** Only a list read by `load` is ever anything but ready. */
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
