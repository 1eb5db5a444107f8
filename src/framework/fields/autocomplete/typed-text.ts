import { signal } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { fromEvent, merge, Subscription, take } from 'rxjs';
import { startAnew } from '@framework/view-config/proposals';
import { UNSETTLED } from '@framework/view-config/validation/unsettled';
import { validateWith } from '../control-binding';
import { isEmpty } from '../field-values';
import type { Suggestions } from './suggestions';

/** The field whose box the text stands in. */
interface TextField {
  /** The text may stay as it is. */
  acceptInput(): boolean;
  list(): Suggestions;
  /** The offered item that a text names, or that has the value's code. */
  itemFor(value: unknown): unknown;
  take(item: unknown): void;
  /** Puts the former choice, or none, in the place of the text. */
  takeBack(former: unknown): void;
}

/** Owns what the user types for one control, until it has become an item or has gone. */
export class TypedText {
  /** Why the text has gone, or stays. It stands under the box until the next change. */
  readonly notice = signal<'' | 'notListed' | 'unread'>('');

  #text = '';
  /** The control's value before the text. */
  #former: unknown;
  #isDoubted = false;
  #holdsForm = false;
  #press = Subscription.EMPTY;
  readonly #work: Subscription;

  constructor(
    private readonly control: AbstractControl,
    private readonly field: TextField,
  ) {
    this.#former = control.value;
    this.#work = validateWith(control, () => (this.#holdsForm ? { [UNSETTLED]: true } : null));
    this.#work.add(
      control.valueChanges.subscribe(() => {
        this.#startOver();
        if (control.value !== this.#text) this.#text = '';
        if (!this.#text) this.#former = control.value;
      }),
    );
  }

  /** Before the control hears of the letter. */
  type(text: string): void {
    this.#startOver();
    this.#text = text;
  }

  text(): string {
    return this.#text;
  }

  /** The value comes from a list that is no more. It stays if the next one has it too. */
  doubt(): void {
    this.#isDoubted = true;
    this.#hold(true);
  }

  /** The text becomes the item that it names, or goes. While its answer is awaited, it stays. */
  settle(): void {
    const value: unknown = this.#isDoubted ? this.control.value : this.#text;
    if (!value || this.field.acceptInput()) return;
    if (this.field.list().searching()) return this.#hold(true);
    const item = this.field.itemFor(value);
    if (item !== undefined) return this.field.take(item);
    const isUnread = this.field.list().failed();
    // Without an answer there is nothing that the text could be wrong by.
    if (isUnread && (this.#isDoubted || isEmpty(this.#former))) this.#hold(true);
    else this.#remove();
    this.notice.set(isUnread ? 'unread' : 'notListed');
  }

  /** The answer has come, or is lost. */
  hear(): void {
    if (this.#holdsForm) this.settle();
  }

  /** The field has gone, or has another control. */
  unsubscribe(): void {
    this.#press.unsubscribe();
    this.#work.unsubscribe();
    const isLeft = this.#text && this.control.value === this.#text && !this.field.acceptInput();
    if (isLeft) this.control.setValue(this.#former);
  }

  #startOver(): void {
    this.#press.unsubscribe();
    this.notice.set('');
    this.#isDoubted = false;
    this.#hold(false);
  }

  #remove(): void {
    this.#text = '';
    if (this.#isDoubted) startAnew(this.control);
    else this.field.takeBack(this.#former);
    this.#spoilPress();
  }

  #hold(on: boolean): void {
    if (this.#holdsForm === on) return;
    this.#holdsForm = on;
    this.control.updateValueAndValidity({ emitEvent: false });
  }

  /** The press that left the box saves nothing: the user has to see first what became of the text. */
  #spoilPress(): void {
    const acts = ['click', 'pointerdown', 'keydown'].map((name) =>
      fromEvent<UIEvent>(document, name, { capture: true }),
    );
    this.#press = merge(...acts)
      .pipe(take(1))
      .subscribe(({ type, detail }) => {
        // A click without a count comes from a script or an aid, and is no part of that press.
        if (type !== 'click' || !detail) return;
        this.#hold(true);
        setTimeout(() => this.#hold(false));
      });
  }
}
