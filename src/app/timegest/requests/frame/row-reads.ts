import { signal } from '@angular/core';
import { nothingIfUnread } from '@core/http/read-reply';

interface Question {
  row: object;
  repeat: () => void;
  answered?: Promise<void>;
  failed?: true;
}

/** The reads whose answers change what a request sends. Until all are there, it must not go out. */
export class RowReads {
  /** By target, until it is answered. Only what stands here counts. */
  readonly #questions = signal<ReadonlyMap<object, Question>>(new Map());

  /** Only the latest question for the `target`, which belongs to a `row`, counts. */
  ask<T>(row: object, target: object, read: () => Promise<T>, use: (answer: T) => void): void {
    const question: Question = { row, repeat: () => this.ask(row, target, read, use) };
    const isLatest = () => this.#questions().get(target) === question;
    this.#change((all) => all.set(target, question));
    question.answered = read().then(
      (answer) => {
        if (!isLatest()) return;
        this.#change((all) => all.delete(target));
        use(answer);
      },
      (failure: unknown) => {
        nothingIfUnread(failure);
        if (isLatest()) this.#change((all) => all.set(target, { ...question, failed: true }));
      },
    );
  }

  /** Nothing that was asked for the row counts any more. */
  drop(row: object): void {
    this.#change((all) => all.forEach((one, target) => one.row === row && all.delete(target)));
  }

  isUnread(row: object): boolean {
    return this.#failed().some((question) => question.row === row);
  }

  askAgain(row: object): void {
    for (const question of this.#failed()) if (question.row === row) question.repeat();
  }

  /** Waits for the questions that the answers lead to as well. False when one was not answered. */
  async answered(): Promise<boolean> {
    const open = () => [...this.#questions().values()].filter(({ failed }) => !failed);
    while (open().length) await Promise.all(open().map(({ answered }) => answered));
    return !this.#questions().size;
  }

  #failed(): Question[] {
    return [...this.#questions().values()].filter(({ failed }) => failed);
  }

  #change(work: (questions: Map<object, Question>) => void): void {
    this.#questions.update((questions) => {
      const changed = new Map(questions);
      work(changed);
      return changed;
    });
  }
}
