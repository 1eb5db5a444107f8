import { signal } from '@angular/core';

/** Entries by name, each filled by one request that all its askers share. */
export class ReadOnceCache<T extends { set: boolean }> {
  readonly #slots = new Map<string, { entry: T; filled: Promise<T> }>();
  readonly #answers = signal(0);

  /** Also those that are still loading. */
  entries(): T[] {
    return [...this.#slots.values()].map(({ entry }) => entry);
  }

  /** The entry once it is filled; nothing when nobody has asked for it. */
  find(name: string): Promise<T> | undefined {
    return this.#slots.get(name)?.filled;
  }

  /** What the server has said of it so far. Templates that read this follow the answer. */
  known(name: string): T | undefined {
    this.#answers();
    const entry = this.#slots.get(name)?.entry;
    return entry?.set ? entry : undefined;
  }

  /** `fill` says whether the server answered. If not, the next asker sends a new request. */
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

  // For hosts: nothing here calls these.

  clear(): void {
    this.#slots.clear();
  }
}
