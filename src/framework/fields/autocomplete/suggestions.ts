import { signal, untracked } from '@angular/core';
import { from, Subscription, type ObservableInput } from 'rxjs';
import { nothingIfUnread } from '@core/http/read-reply';

export interface Question<T> {
  /** Requests the items for a value or a typed text. `undefined` if there is nothing to request. */
  read(value: unknown): ObservableInput<readonly T[]> | null | undefined;
  /** What the items depend on, besides the value or text. */
  scope?(): unknown;
  /** The items that match the value or text. By default all of them. */
  narrow?(items: readonly T[], value: unknown): readonly T[];
  /** Whether `read` gives the whole list, so that one request is enough for every text. */
  isWhole?(): boolean;
}

interface Answer<T> {
  scope: unknown;
  value: unknown;
  state: 'awaited' | 'lost' | 'there';
  /** The items of the latest reply. They stay while the next request is running, or if it fails. */
  items?: readonly T[];
  /** The latest list that wasn't empty. */
  known?: readonly T[];
}

/**
 * The items that a field offers: the result of its latest request. Once the scope has changed, the
 * old items are no longer offered, even while the new ones are still loading.
 */
export class Suggestions<T = unknown> {
  readonly #answer = signal<Answer<T> | undefined>(undefined);
  #reading = Subscription.EMPTY;

  constructor(private readonly question: Question<T>) {}

  /** `undefined` until the first list for the current scope has loaded. */
  items(): readonly T[] | undefined {
    return this.isCurrent() ? this.#answer()?.items : undefined;
  }

  /**
   * The latest list that wasn't empty. A text that names an item in full, such as "40 - Illness",
   * is looked up here, because servers find nothing for it.
   */
  known(): readonly T[] {
    return (this.isCurrent() && this.#answer()?.known) || [];
  }

  offered(value: unknown): readonly T[] {
    const items = this.items() ?? [];
    return this.question.narrow?.(items, value) ?? items;
  }

  searching(): boolean {
    return this.#answer()?.state === 'awaited' || !this.isCurrent();
  }

  failed(): boolean {
    return this.#answer()?.state === 'lost';
  }

  /** False if the scope has changed since the latest request. */
  isCurrent(): boolean {
    const answer = this.#answer();
    return !answer || answer.scope === this.question.scope?.();
  }

  /** Resolves once the request has ended: with a result, with none, or replaced by a later one. */
  ask(value: unknown): Promise<void> {
    return untracked(() => new Promise((end) => this.#ask(value, end)));
  }

  drop(): void {
    this.#reading.unsubscribe();
    this.#answer.set(undefined);
  }

  #ask(value: unknown, end: () => void): void {
    const former = this.isCurrent() ? this.#answer() : undefined;
    const serves =
      this.question.isWhole?.() || (former?.state === 'awaited' && former.value === value);
    if (former && former.state !== 'lost' && serves) return this.#reading.add(end);
    const lists = this.question.read(value);
    if (!lists) {
      if (!former) this.drop();
      return end();
    }
    this.#reading.unsubscribe();
    const answer = { ...former, scope: this.question.scope?.(), value };
    const lose = () => this.#answer.set({ ...answer, state: 'lost' });
    this.#answer.set({ ...answer, state: 'awaited' });
    this.#reading = from(lists).subscribe({
      next: (items) => {
        const known = items.length ? items : answer.known;
        this.#answer.set({ ...answer, items, known, state: 'there' });
      },
      complete: () => this.#answer()?.state === 'awaited' && lose(),
      error: (failure) => {
        lose();
        nothingIfUnread(failure);
      },
    });
    this.#reading.add(end);
  }
}
