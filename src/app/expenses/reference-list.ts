import { signal, untracked } from '@angular/core';
import { whenPersonChanges } from '@core/visit';
import { keptPerServerAndLanguage } from '@framework/lookups/kept-list';

/**
 * A list that templates read at once and that fields wait for. It is forgotten with the person, the
 * server or the language. Make it in an injection context.
 */
export class ReferenceList<T> {
  readonly #read: () => Promise<T[]>;
  readonly #kept = keptPerServerAndLanguage(() => ({
    rows: signal<T[] | undefined>(undefined),
    reading: undefined as Promise<T[]> | undefined,
  }));

  constructor(read: () => Promise<T[]>) {
    this.#read = read;
    whenPersonChanges(() => {
      this.#kept().rows.set(undefined);
      this.#kept().reading = undefined;
    });
  }

  /** Nothing until a read has succeeded. */
  rows(): T[] | undefined {
    return this.#kept().rows();
  }

  /** Reads anew, or joins the read under way. A failure rejects, and leaves the kept list. */
  async load(): Promise<T[]> {
    const kept = this.#kept();
    const reading = (kept.reading ??= this.#read());
    try {
      const rows = await reading;
      if (kept.reading === reading) kept.rows.set(rows);
      return rows;
    } finally {
      if (kept.reading === reading) kept.reading = undefined;
    }
  }

  /** The kept list, else a read. */
  async whenRead(): Promise<T[]> {
    const rows = untracked(() => this.rows());
    return rows?.length ? rows : this.load();
  }
}
