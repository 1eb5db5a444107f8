import { signal } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import type { Subscription } from 'rxjs';
import { startAnew } from '@framework/view-config/proposals';
import {
  setTyped,
  spoilPress,
  UNSETTLED,
  type Unsettled,
} from '@framework/view-config/validation/unsettled';
import { validateWith } from '../control-binding';
import { isEmpty } from '../field-values';
import type { Suggestions } from './suggestions';

/** The field whose box the text stands in. */
interface TextField {
  label(): string;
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
  readonly #work: Subscription;

  constructor(
    private readonly control: AbstractControl,
    private readonly field: TextField,
  ) {
    this.#former = control.value;
    this.#work = validateWith(control, () =>
      this.#holdsForm ? { [UNSETTLED]: this.#reason() } : null,
    );
    this.#work.add(
      control.valueChanges.subscribe(() => {
        this.#startOver();
        if (control.value !== this.#text) this.#own('');
        if (!this.#text) this.#former = control.value;
      }),
    );
  }

  /** Before the control hears of the letter. */
  type(text: string): void {
    this.#startOver();
    this.#own(text);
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
    if (!value || (this.#text && this.field.acceptInput())) return;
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
    setTyped(this.control, false);
    this.#work.unsubscribe();
    const isLeft = this.#text && this.control.value === this.#text && !this.field.acceptInput();
    if (isLeft) this.control.setValue(this.#former);
  }

  #own(text: string): void {
    this.#text = text;
    setTyped(this.control, !!text && !this.field.acceptInput());
  }

  #reason(): Unsettled {
    return { name: this.field.label(), state: this.field.list().failed() ? 'lost' : 'awaited' };
  }

  #startOver(): void {
    this.notice.set('');
    this.#isDoubted = false;
    this.#hold(false);
  }

  #remove(): void {
    this.#own('');
    if (this.#isDoubted) startAnew(this.control);
    else this.field.takeBack(this.#former);
    spoilPress();
  }

  #hold(on: boolean): void {
    if (!on && !this.#holdsForm) return;
    this.#holdsForm = on;
    this.control.updateValueAndValidity({ emitEvent: false });
    // The value is the same, and only the form has to hear of another reason.
    this.control.setErrors(this.control.errors);
  }
}
