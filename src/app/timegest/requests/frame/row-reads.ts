import { nothingIfUnread } from '@core/http/read-reply';
import { latestPer } from '@core/latest';

/** The reads whose answers change what a request sends. */
export class RowReads {
  readonly #latest = latestPer<object>();
  readonly #open = new Map<object, Promise<void>>();

  /** Only the latest question for the `target` counts. `use` gets nothing after a failed read. */
  ask<T>(target: object, read: Promise<T>, use: (answer: T | undefined) => void): void {
    const isLatest = this.#latest(target).begin();
    const done = read
      .catch(nothingIfUnread)
      .finally(() => isLatest() && this.#open.delete(target))
      .then((answer) => (isLatest() ? use(answer) : undefined));
    this.#open.set(target, done);
  }

  /** Waits for the questions that the answers lead to as well. */
  async answered(): Promise<void> {
    while (this.#open.size) await Promise.all(this.#open.values());
  }
}
