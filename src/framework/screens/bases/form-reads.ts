import { signal } from '@angular/core';
import { AbstractControl, FormControl } from '@angular/forms';
import { distinctUntilChanged, map, startWith } from 'rxjs';
import { ReadFailure } from '@core/http/read-failure';
import { nothingIfUnread } from '@core/http/read-reply';
import { isFinalNo } from '@core/lost-read';
import { propose, startAnew } from '@framework/view-config/proposals';
import { isLocked } from '@framework/view-config/switched-fields';
import { unsettledIn } from '@framework/view-config/validation/unsettled';

interface LookUp {
  /** What the look-up belongs to, such as a row. `drop` removes all look-ups of an owner. */
  owner: object;
  /** What the reply is for: a control, or any object. Only the latest look-up for it counts. */
  target: object;
  /** The label that tells the user which value is missing. */
  name: string;
}

/** A look-up that is repeated whenever the values in `about` change. */
interface FollowedLookUp<A, T> extends LookUp {
  /** The values that the look-up depends on. While there are none, nothing is requested. */
  about(): A | false | undefined;
  read(about: A): Promise<T>;
  use(answer: T): void;
}

interface PendingLookUp extends LookUp {
  repeat: () => void;
  failed?: true;
}

const readsOfForms = new WeakMap<AbstractControl, FormReads>();

/**
 * The look-ups whose results a form needs: it can't be saved while one is pending. A look-up is
 * pending until it succeeds, or the user fills in the control themselves.
 */
export class FormReads {
  /** The look-ups without a result, by target. */
  readonly #pending = signal<ReadonlyMap<object, PendingLookUp>>(new Map());
  #form?: AbstractControl;

  /**
   * The look-ups of the form that contains the control. If no form base has created that form, a
   * new, empty instance.
   */
  static of(control: AbstractControl): FormReads {
    const own = readsOfForms.get(control);
    return own ?? (control.parent ? FormReads.of(control.parent) : new FormReads());
  }

  /** Lets `of` find these look-ups by the form. The form bases call it for each of their forms. */
  serve(form: AbstractControl): void {
    this.#form = form;
    readsOfForms.set(form, this);
  }

  ask<T>(lookUp: LookUp, read: () => Promise<T>, use: (answer: T) => void = () => {}): void {
    const { target } = lookUp;
    const open: PendingLookUp = { ...lookUp, repeat: () => this.ask(lookUp, read, use) };
    const isLatest = () => this.#pending().get(target) === open;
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

  /**
   * Asks now, and again whenever a change in `form` changes the look-up's `about`. Each time, first
   * drops all other look-ups of the same `owner`.
   */
  follow<A, T>(form: AbstractControl, lookUp: FollowedLookUp<A, T>): void {
    form.valueChanges
      .pipe(
        startWith(undefined),
        map(() => lookUp.about()),
        distinctUntilChanged((one, other) => JSON.stringify(one) === JSON.stringify(other)),
      )
      .subscribe((about) => {
        const { owner, target } = lookUp;
        this.drop(owner);
        if (!about) return;
        // The user's own value belongs to the previous look-up, so the new reply may replace it.
        if (target instanceof FormControl && target.dirty) startAnew(target, target.value);
        this.ask(lookUp, () => lookUp.read(about), lookUp.use);
      });
  }

  /**
   * Fills an empty field that the organisation hides or locks, if its list has only one entry: the
   * user can't choose that entry. Until the list has loaded, the form can't be saved.
   */
  takeOnly<A, T>(
    form: AbstractControl,
    control: AbstractControl,
    { name, about, read }: Pick<FollowedLookUp<A, readonly T[]>, 'name' | 'about' | 'read'>,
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

  /** Removes the owner's look-ups. Their replies are then ignored. */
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

  /** Whether the target's look-up is pending. That includes one that has failed. */
  isPending(it: object | null): boolean {
    return this.#open().some(({ target }) => target === it);
  }

  /** Whether a look-up for this target or owner has failed. */
  isUnread(it: object): boolean {
    return this.#open().some(({ failed, owner, target }) => failed && [owner, target].includes(it));
  }

  /** Repeats all failed look-ups, not just one field's: they mostly fail for the same reason. */
  askAgain(): void {
    for (const { failed, repeat } of this.#open()) if (failed) repeat();
  }

  #open(): PendingLookUp[] {
    // A control that the user has filled in needs no reply any more. A changed row still does: the
    // user may have filled in another of its fields.
    const isFilledIn = ({ target }: LookUp) => target instanceof FormControl && target.dirty;
    return [...this.#pending().values()].filter((lookUp) => !isFilledIn(lookUp));
  }

  #change(work: (all: Map<object, PendingLookUp>) => void): void {
    this.#pending.update((all) => {
      const changed = new Map(all);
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
