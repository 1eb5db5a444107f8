import { signal } from '@angular/core';

/** Keeps entries by name. Each is read by one request, and all callers share its result. */
export class ReadOnceCache<T extends { set: boolean }> {
  readonly #slots = new Map<string, { entry: T; filled: Promise<T> }>();
  readonly #answers = signal(0);

  /** All entries, including those that are still loading. */
  entries(): T[] {
    return [...this.#slots.values()].map(({ entry }) => entry);
  }

  /** Resolves to the entry once its read has ended. Returns `undefined` if the cache lacks it. */
  find(name: string): Promise<T> | undefined {
    return this.#slots.get(name)?.filled;
  }

  /** The entry, or `undefined` until it has been read. Templates update as soon as it is. */
  known(name: string): T | undefined {
    this.#answers();
    const entry = this.#slots.get(name)?.entry;
    return entry?.set ? entry : undefined;
  }

  /** `fill` resolves to whether the entry could be read. If not, the next call tries again. */
  read(name: string, entry: T, fill: (entry: T) => Promise<boolean>): Promise<T> {
    const known = this.find(name);
    if (known) return known;
    const filled = fill(entry).then((answered) => {
      entry.set = true;
      if (!answered && this.find(name) === filled) this.#slots.delete(name);
      if (answered) this.#answers.update((count) => count + 1);
      return entry;
    });
    this.#slots.set(name, { entry, filled });
    return filled;
  }

  // Public API: organisations' own screens use these.

  clear(): void {
    this.#slots.clear();
  }
}
