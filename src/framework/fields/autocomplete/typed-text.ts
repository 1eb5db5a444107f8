import { signal } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import type { Subscription } from 'rxjs';
import { swallowClick } from '@core/presses';
import { startAnew } from '@framework/view-config/proposals';
import { setTyped, UNSETTLED, type Unsettled } from '@framework/view-config/validation/unsettled';
import { validateWith } from '../control-binding';
import { isEmpty } from '../field-values';
import type { LookUpInput } from './look-up-input';

/**
 * What the user types for one control, until it has become an item or has gone. The control holds the
 * choice alone, and keeps it meanwhile.
 */
export class TypedText {
  /** As it stands in the box. Nothing while that shows the choice. */
  readonly text = signal<string | undefined>(undefined);
  /** Why the text has gone, or stays. It stands under the box until the next change. */
  readonly notice = signal<'' | 'notListed' | 'unread'>('');

  #isUnsettled = false;
  #isEntered = false;
  #wasPristine = false;
  readonly #work: Subscription;

  constructor(
    private readonly control: AbstractControl,
    private readonly field: LookUpInput,
  ) {
    this.#work = validateWith(control, () => this.#error());
    // What the screen sets takes no text from under the user's hands.
    this.#work.add(control.valueChanges.subscribe(() => this.#isTyping() || this.end()));
  }

  type(text: string): void {
    if (this.text() === undefined) this.#wasPristine = this.control.pristine;
    this.control.markAsDirty();
    this.#become(text);
  }

  /**
   * Enter was pressed on `text` ahead of the answer. If one item alone fits then, it is taken, the box left
   * or not. "" calls that off.
   */
  enter(text: string): void {
    this.#isEntered = !!text && !!this.text()?.trim();
  }

  /**
   * The answer has yet to decide: on a text that was left, on a choice whose list is no more, or on
   * what an empty box takes by itself.
   */
  unsettle(): void {
    this.#isUnsettled = true;
    const told: Unsettled | null = this.control.getError(UNSETTLED);
    if (told?.state !== this.#error()?.[UNSETTLED].state) this.#check();
  }

  /** The text becomes the item that it names, or goes. While its answer is awaited, it stays. */
  settle(): void {
    const text = this.text()?.trim();
    if (text === '') return this.field.take('');
    if (!text && !this.#isUnsettled) return;
    if (this.field.list().searching()) return this.unsettle();
    const entered = this.#isEntered ? this.field.onlyItem() : undefined;
    const item = this.field.itemFor(text ?? this.control.value) ?? entered;
    if (item !== undefined) return text ? this.field.take(item) : this.control.setValue(item);
    const isUnread = this.field.list().failed();
    // There is no only item that the empty box could take by itself.
    if (!isUnread && !text && isEmpty(this.control.value)) return this.end();
    // Without an answer there is nothing that the text could be wrong by.
    if (isUnread && (!text || isEmpty(this.control.value))) this.unsettle();
    else this.#remove();
    this.notice.set(isUnread ? 'unread' : 'notListed');
  }

  /** The answer has come, or is lost. */
  hear(): void {
    if (this.#isUnsettled) this.settle();
  }

  end(): void {
    if (this.text() !== undefined || this.#isUnsettled) this.#become(undefined);
    else this.notice.set('');
  }

  /** The field has gone, or has another control. */
  unsubscribe(): void {
    setTyped(this.control, false);
    this.#work.unsubscribe();
  }

  #isTyping(): boolean {
    return this.text() !== undefined && !this.#isUnsettled;
  }

  #become(text: string | undefined): void {
    this.text.set(text);
    this.notice.set('');
    this.#isUnsettled = false;
    this.#isEntered = false;
    setTyped(this.control, text !== undefined);
    this.#check();
  }

  #remove(): void {
    if (this.text() === undefined) startAnew(this.control);
    else {
      this.end();
      if (this.#wasPristine) this.control.markAsPristine();
      this.field.ask();
    }
    swallowClick();
  }

  #error(): { [UNSETTLED]: Unsettled } | null {
    const state = this.field.list().failed() ? 'lost' : 'awaited';
    return this.#isUnsettled ? { [UNSETTLED]: { name: this.field.label(), state } } : null;
  }

  #check(): void {
    this.control.updateValueAndValidity({ emitEvent: false });
    // Where a text stands, the control is neither missing nor wrong.
    this.control.setErrors(this.text()?.trim() ? this.#error() : this.control.errors);
  }
}
