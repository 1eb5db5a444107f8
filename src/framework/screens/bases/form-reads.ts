import { signal } from '@angular/core';
import { AbstractControl, FormControl } from '@angular/forms';
import { distinctUntilChanged, map, startWith } from 'rxjs';
import { ReadFailure } from '@core/http/read-failure';
import { nothingIfUnread } from '@core/http/read-reply';
import { isFinalNo } from '@core/lost-read';
import { propose, startAnew } from '@framework/view-config/proposals';
import { isLocked } from '@framework/view-config/switched-fields';
import { unsettledIn } from '@framework/view-config/validation/unsettled';

interface Question {
  /** What it belongs to, such as a row. */
  owner: object;
  /** What it asks for: a control, or any object. Only the latest question about it counts. */
  target: object;
  /** Tells the user what is missing. */
  name: string;
}

/** A question that is asked anew with each change of what it is about. */
interface FollowedQuestion<A, T> extends Question {
  /** Values to compare. While there are none, there is nothing to ask. */
  about(): A | false | undefined;
  read(about: A): Promise<T>;
  use(answer: T): void;
}

interface OpenQuestion extends Question {
  repeat: () => void;
  failed?: true;
}

const readsOfForms = new WeakMap<AbstractControl, FormReads>();

/**
 * The reads whose answers a form's request depends on: until all are there, it can't be saved.
 * A question is open until it is answered, by the server or by the user, who fills in its control.
 */
export class FormReads {
  /** What has no answer yet, by target. */
  readonly #questions = signal<ReadonlyMap<object, OpenQuestion>>(new Map());
  #form?: AbstractControl;

  /**
   * The reads of the form that the control stands in. For a form that saves nothing they are new
   * ones, for which nobody waits.
   */
  static of(control: AbstractControl): FormReads {
    const own = readsOfForms.get(control);
    return own ?? (control.parent ? FormReads.of(control.parent) : new FormReads());
  }

  /** The form bases call this for each form that they build. */
  serve(form: AbstractControl): void {
    this.#form = form;
    readsOfForms.set(form, this);
  }

  ask<T>(question: Question, read: () => Promise<T>, use: (answer: T) => void = () => {}): void {
    const { target } = question;
    const open: OpenQuestion = { ...question, repeat: () => this.ask(question, read, use) };
    const isLatest = () => this.#questions().get(target) === open;
    this.#change((all) => all.set(target, open));
    read().then(
      (answer) => {
        if (!isLatest()) return;
        this.#change((all) => all.delete(target));
        use(answer);
      },
      (failure: unknown) => {
        nothingIfUnread(failure);
        if (isLatest()) this.#change((all) => all.set(target, { ...open, failed: true }));
      },
    );
  }

  /** Asks now, and whenever a change in `form` changes what the question is about. */
  follow<A, T>(form: AbstractControl, question: FollowedQuestion<A, T>): void {
    form.valueChanges
      .pipe(
        startWith(undefined),
        map(() => question.about()),
        distinctUntilChanged((one, other) => JSON.stringify(one) === JSON.stringify(other)),
      )
      .subscribe((about) => {
        const { owner, target } = question;
        this.drop(owner);
        if (!about) return;
        // What the user filled in answered the former question. The new answer may replace it.
        if (target instanceof FormControl && target.dirty) startAnew(target, target.value);
        this.ask(question, () => question.read(about), question.use);
      });
  }

  /**
   * For a field that the organisation hides or locks, where nobody can choose. While it is empty,
   * the form waits for its list, and takes the entry of a list that has but one.
   */
  takeOnly<A, T>(
    form: AbstractControl,
    control: AbstractControl,
    { name, about, read }: Pick<FollowedQuestion<A, readonly T[]>, 'name' | 'about' | 'read'>,
  ): void {
    if (!isLocked(control)) return;
    this.follow<A, readonly T[]>(form, {
      owner: {},
      target: control,
      name,
      about: () => !control.value && about(),
      read: (asked) => read(asked).catch(noneIfRefused),
      use: (rows) => rows.length === 1 && !control.value && propose(control, rows[0]),
    });
  }

  /** Nothing that was asked for the owner counts any more. */
  drop(owner: object): void {
    this.#change((all) => all.forEach((one, target) => one.owner === owner && all.delete(target)));
  }

  /**
   * The names of what is awaited, or was lost, in that part of the form or in all of it. The answer
   * to a typed text is such a thing too.
   */
  missing(what: 'awaited' | 'lost', part?: AbstractControl): string[] {
    const asked = this.#open()
      .filter(({ failed }) => !!failed === (what === 'lost'))
      .filter(({ owner, target }) => !part || isWithin(part, owner) || isWithin(part, target));
    const within = part ?? this.#form;
    const typed = within ? unsettledIn(within).filter(({ state }) => state === what) : [];
    return [...asked, ...typed].map(({ name }) => name);
  }

  /** Whether the target has no answer yet, though one may come. */
  isOpen(it: object | null): boolean {
    return this.#open().some(({ target }) => target === it);
  }

  /** Whether an answer for that target was lost, or any for that owner. */
  isUnread(it: object): boolean {
    return this.#open().some(({ failed, owner, target }) => failed && [owner, target].includes(it));
  }

  /** Repeats every question whose answer was lost, since that was mostly for the same reason. */
  askAgain(): void {
    for (const { failed, repeat } of this.#open()) if (failed) repeat();
  }

  #open(): OpenQuestion[] {
    // A control that the user has filled in needs no answer any more. A row still does, since they
    // may have filled in anything there.
    const isFilledIn = ({ target }: Question) => target instanceof FormControl && target.dirty;
    return [...this.#questions().values()].filter((question) => !isFilledIn(question));
  }

  #change(work: (questions: Map<object, OpenQuestion>) => void): void {
    this.#questions.update((questions) => {
      const changed = new Map(questions);
      work(changed);
      return changed;
    });
  }
}

function isWithin(part: AbstractControl, it: object | null): boolean {
  return it === part || (it instanceof AbstractControl && isWithin(part, it.parent));
}

/** For a list that a form can go without: where the server refuses it for good, there is none. */
export function noneIfRefused(failure: unknown): never[] {
  const reply = failure instanceof ReadFailure ? failure.reply : undefined;
  if (reply && isFinalNo(reply)) return [];
  throw failure;
}
