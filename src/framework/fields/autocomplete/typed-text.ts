import { signal } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import type { Subscription } from 'rxjs';
import { swallowClick } from '@core/presses';
import { startAnew } from '@framework/view-config/proposals';
import {
  setTyped,
  UNSETTLED,
  type UnsettledText,
} from '@framework/view-config/validation/unsettled';
import { validateWith } from '../control-binding';
import { isEmpty } from '../field-values';
import type { LookUpInput } from './look-up-input';

/**
 * The text that the user types in a look-up, until it becomes an item or is removed. Meanwhile the
 * control keeps its previous choice.
 */
export class TypedText {
  /** The text exactly as typed. `undefined` while the box shows the control's choice. */
  readonly text = signal<string | undefined>(undefined);
  /** Which message shows under the box, until the user types or the value changes. */
  readonly notice = signal<'' | 'notListed' | 'readFailed'>('');

  #isUnsettled = false;
  #isEntered = false;
  #wasPristine = false;
  readonly #work: Subscription;

  constructor(
    private readonly control: AbstractControl,
    private readonly field: LookUpInput,
  ) {
    this.#work = validateWith(control, () => this.#error());
    // A value that the screen sets must not remove a text that the user is still typing.
    this.#work.add(control.valueChanges.subscribe(() => this.#isTyping() || this.end()));
  }

  type(text: string): void {
    if (this.text() === undefined) this.#wasPristine = this.control.pristine;
    this.control.markAsDirty();
    this.#become(text);
  }

  /**
   * Call this if the user presses Enter before the list for `text` has loaded. If the list then has
   * a single item, it is selected, even if the user has left the box meanwhile. "" cancels this.
   */
  holdEnter(text: string): void {
    this.#isEntered = !!text && !!this.text()?.trim();
  }

  /**
   * Marks the control as invalid until the list has loaded. Only then is it clear what becomes of a
   * typed text, of a choice from a previous list, or of an empty box that may select a single item.
   */
  unsettle(): void {
    this.#isUnsettled = true;
    const told: UnsettledText | null = this.control.getError(UNSETTLED);
    if (told?.state !== this.#error()?.[UNSETTLED].state) this.#check();
  }

  /**
   * Replaces the typed text, or a choice from a previous list, by the matching item. Removes it if
   * there is none. If the list is still loading, `onListSettled` does this later.
   */
  settle(): void {
    const text = this.text()?.trim();
    if (text === '') return this.field.take('');
    if (!text && !this.#isUnsettled) return;
    if (this.field.list().searching()) return this.unsettle();
    const entered = this.#isEntered ? this.field.onlyItem() : undefined;
    const item = this.field.itemFor(text ?? this.control.value) ?? entered;
    if (item !== undefined) return text ? this.field.take(item) : this.control.setValue(item);
    const hasFailed = this.field.list().failed();
    // An empty box needs no message if there is no single item that it could select.
    if (!hasFailed && !text && isEmpty(this.control.value)) return this.end();
    // After a failed search the text may still be right. It is removed only if the control has a
    // previous choice to go back to.
    if (hasFailed && (!text || isEmpty(this.control.value))) this.unsettle();
    else this.#remove();
    this.notice.set(hasFailed ? 'readFailed' : 'notListed');
  }

  /** Call this when the list has loaded, or its request has failed. */
  onListSettled(): void {
    if (this.#isUnsettled) this.settle();
  }

  end(): void {
    if (this.text() !== undefined || this.#isUnsettled) this.#become(undefined);
    else this.notice.set('');
  }

  /** Ends the work on this control: the field was destroyed, or bound to another one. */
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

  #error(): { [UNSETTLED]: UnsettledText } | null {
    const state = this.field.list().failed() ? 'lost' : 'awaited';
    return this.#isUnsettled ? { [UNSETTLED]: { name: this.field.label(), state } } : null;
  }

  #check(): void {
    this.control.updateValueAndValidity({ emitEvent: false });
    // While the box contains text, errors of the control's value, like "required", don't apply.
    this.control.setErrors(this.text()?.trim() ? this.#error() : this.control.errors);
  }
}
