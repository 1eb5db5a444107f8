import { signal, untracked } from '@angular/core';
import { whenPersonChanges } from '@core/user-session';
import { keptPerServerAndLanguage } from '@framework/lookups/kept-list';

/**
 * A list that is kept until the user, the server or the language changes. Templates show `rows`;
 * fields wait for `whenRead`. Create it in an injection context.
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

  /** `undefined` until a read has succeeded. */
  rows(): T[] | undefined {
    return this.#kept().rows();
  }

  /**
   * Reads the list again, or joins a read that is under way. If that fails, it rejects and the kept
   * list stays.
   */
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

  /** The kept list. If it's missing or empty, reads it first. */
  async whenRead(): Promise<T[]> {
    const rows = untracked(() => this.rows());
    return rows?.length ? rows : this.load();
  }
}
