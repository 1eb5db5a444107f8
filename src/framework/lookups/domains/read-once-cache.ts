/** Entries by name, each filled by one request that all its askers share. */
export class ReadOnceCache<T extends { set: boolean }> {
  readonly #slots = new Map<string, { entry: T; filled: Promise<T> }>();

  /** Also those that are still loading. */
  entries(): T[] {
    return [...this.#slots.values()].map(({ entry }) => entry);
  }

  /** The entry once it is filled; nothing when nobody has asked for it. */
  find(name: string): Promise<T> | undefined {
    return this.#slots.get(name)?.filled;
  }

  /** `fill` says whether the server answered. If not, the next asker sends a new request. */
  read(name: string, entry: T, fill: (entry: T) => Promise<boolean>): Promise<T> {
    const known = this.find(name);
    if (known) return known;
    const filled = fill(entry).then((answered) => {
      entry.set = true;
      if (!answered && this.find(name) === filled) this.#slots.delete(name);
      return entry;
    });
    this.#slots.set(name, { entry, filled });
    return filled;
  }

  clear(): void {
    this.#slots.clear();
  }
}
