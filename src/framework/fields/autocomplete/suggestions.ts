import { signal, untracked } from '@angular/core';
import { from, Subscription, type ObservableInput } from 'rxjs';
import { nothingIfUnread } from '@core/http/read-reply';

export interface Question<T> {
  /** Asks for a value or a typed text. Gives nothing where there is nothing to ask. */
  read(value: unknown): ObservableInput<readonly T[]> | null | undefined;
  /** What else the items depend on. */
  scope?(): unknown;
  /** The items of the list that the value leaves. All, unless said. */
  narrow?(items: readonly T[], value: unknown): readonly T[];
  /** One answer serves every text. */
  isWhole?(): boolean;
}

interface Answer<T> {
  scope: unknown;
  value: unknown;
  state: 'awaited' | 'lost' | 'there';
  /** While an answer is awaited or lost, the items of the former one. */
  items?: readonly T[];
  /** The items of the latest answer that had any. */
  known?: readonly T[];
}

/**
 * What a field offers: the answer to its latest question. The items of another scope than the
 * present one are never given out, however late the new ones are.
 */
export class Suggestions<T = unknown> {
  readonly #answer = signal<Answer<T> | undefined>(undefined);
  #reading = Subscription.EMPTY;

  constructor(private readonly question: Question<T>) {}

  /** Nothing until a first list has come. */
  items(): readonly T[] | undefined {
    return this.isCurrent() ? this.#answer()?.items : undefined;
  }

  /**
   * The items of the latest answer that had any. A text that shows one of them in full is looked
   * for here, since servers find nothing by "40 - Illness".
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

  /** Whether the latest question was asked in the present scope. */
  isCurrent(): boolean {
    const answer = this.#answer();
    return !answer || answer.scope === this.question.scope?.();
  }

  /** Ends with the answer, also where there is none or a later question overtakes it. */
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
