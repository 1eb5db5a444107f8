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
  /** What the question belongs to, such as a row. `drop` removes all questions of an owner. */
  owner: object;
  /** What the reply is for: a control, or any object. Only the latest question for it counts. */
  target: object;
  /** The label that tells the user which value is missing. */
  name: string;
}

/** A question that is asked again whenever the values in `about` change. */
interface FollowedQuestion<A, T> extends Question {
  /** The values that the question depends on. While there are none, nothing is asked. */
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
 * The look-ups, here called questions, whose results a form needs: it can't be saved while one is
 * open. A question is open until the server replies, or the user fills in the control themselves.
 */
export class FormReads {
  /** The questions without a result, by target. */
  readonly #questions = signal<ReadonlyMap<object, OpenQuestion>>(new Map());
  #form?: AbstractControl;

  /**
   * The questions of the form that contains the control. For a form that saves nothing, an empty
   * new instance.
   */
  static of(control: AbstractControl): FormReads {
    const own = readsOfForms.get(control);
    return own ?? (control.parent ? FormReads.of(control.parent) : new FormReads());
  }

  /** Lets `of` find these questions by the form. The form bases call it for each of their forms. */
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

  /** Asks now, and again whenever a change in `form` changes the question's `about`. */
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
        // The user's own value belongs to the previous question, so the new reply may replace it.
        if (target instanceof FormControl && target.dirty) startAnew(target, target.value);
        this.ask(question, () => question.read(about), question.use);
      });
  }

  /**
   * If the organisation hides or locks the field, the user can't choose. While such a field is
   * empty, the form waits for its list, and takes the entry if there is only one.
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

  /** Removes the owner's questions. Their replies are then ignored. */
  drop(owner: object): void {
    this.#change((all) => all.forEach((one, target) => one.owner === owner && all.delete(target)));
  }

  /**
   * The names of the values that are still being read ("awaited") or could not be read ("lost"), in
   * `part` or in the whole form. That includes the look-up of a typed text.
   */
  missing(what: 'awaited' | 'lost', part?: AbstractControl): string[] {
    const asked = this.#open()
      .filter(({ failed }) => !!failed === (what === 'lost'))
      .filter(({ owner, target }) => !part || isWithin(part, owner) || isWithin(part, target));
    const within = part ?? this.#form;
    const typed = within ? unsettledIn(within).filter(({ state }) => state === what) : [];
    return [...asked, ...typed].map(({ name }) => name);
  }

  /** Whether the target's question has no result yet. That includes a question that has failed. */
  isOpen(it: object | null): boolean {
    return this.#open().some(({ target }) => target === it);
  }

  /** Whether a question for this target or owner has failed. */
  isUnread(it: object): boolean {
    return this.#open().some(({ failed, owner, target }) => failed && [owner, target].includes(it));
  }

  /** Repeats all failed questions, not just one field's: they mostly fail for the same reason. */
  askAgain(): void {
    for (const { failed, repeat } of this.#open()) if (failed) repeat();
  }

  #open(): OpenQuestion[] {
    // A control that the user has filled in needs no reply any more. A row still does: the user may
    // have filled in any of its fields.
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

/**
 * For `catch`, on a list that the form can do without: returns an empty list if the server refuses
 * the request for good, and throws any other failure again.
 */
export function noneIfRefused(failure: unknown): never[] {
  const reply = failure instanceof ReadFailure ? failure.reply : undefined;
  if (reply && isFinalNo(reply)) return [];
  throw failure;
}
