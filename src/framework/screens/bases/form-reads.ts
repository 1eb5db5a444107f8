import { signal } from '@angular/core';
import { AbstractControl } from '@angular/forms';
import { nothingIfUnread } from '@core/http/read-reply';

interface Question {
  owner: object;
  target: object;
  name: string;
  repeat: () => void;
  failed?: true;
}

/** The reads whose answers a form's request depends on. Until all are there, it can't be saved. */
export class FormReads {
  /** By target, until it is answered. Only what stands here counts. */
  readonly #questions = signal<ReadonlyMap<object, Question>>(new Map());

  /**
   * Asks for what the `target` holds: a control, or any object. Only its latest question counts, and
   * none does once the user has filled the control. `name` tells the user what is missing. `owner`
   * is what the question belongs to, such as a row.
   */
  ask<T>(
    { owner, target, name }: { owner: object; target: object; name: string },
    read: () => Promise<T>,
    use: (answer: T) => void,
  ): void {
    const repeat = () => this.ask({ owner, target, name }, read, use);
    const question: Question = { owner, target, name, repeat };
    const isLatest = () => this.#questions().get(target) === question;
    // The user's answer to a former question is none to this one.
    if (target instanceof AbstractControl) target.markAsPristine();
    this.#change((all) => all.set(target, question));
    read().then(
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

  /** Nothing that was asked for the owner counts any more. */
  drop(owner: object): void {
    this.#change((all) => all.forEach((one, target) => one.owner === owner && all.delete(target)));
  }

  /** The names of what is awaited, or of what was lost, unless its owner is `inView` and says so. */
  missing(what: 'awaited' | 'lost', inView?: object): string[] {
    const missing = this.#open().filter(({ failed, owner }) =>
      what === 'lost' ? failed && owner !== inView : !failed,
    );
    return [...new Set(missing.map(({ name }) => name))];
  }

  isComplete(): boolean {
    return !this.#open().length;
  }

  /** Whether an answer for that target was lost, or any for that owner. */
  isUnread(it: object): boolean {
    return this.#open().some(({ failed, owner, target }) => failed && [owner, target].includes(it));
  }

  /** For all that was lost, since it mostly was for the same reason. */
  askAgain(): void {
    for (const { failed, repeat } of this.#open()) if (failed) repeat();
  }

  #open(): Question[] {
    const isAnswered = ({ target }: Question) => target instanceof AbstractControl && target.dirty;
    return [...this.#questions().values()].filter((question) => !isAnswered(question));
  }

  #change(work: (questions: Map<object, Question>) => void): void {
    this.#questions.update((questions) => {
      const changed = new Map(questions);
      work(changed);
      return changed;
    });
  }
}
