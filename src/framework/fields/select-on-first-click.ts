import { Directive, ElementRef, inject } from '@angular/core';

/**
 * For a box whose text is mostly replaced as a whole, such as a choice, a time or a date. The first
 * click selects the text, so that typing replaces it. Further clicks only set the cursor, as do
 * clicks into a text that the user has just typed. A selection made by dragging stays.
 */
@Directive({
  selector: 'input[kelSelectOnFirstClick]',
  host: {
    '(mousedown)': 'unmark($event)',
    '(input)': 'keepTyped()',
    '(blur)': 'isIn() || forget()',
  },
})
export class SelectOnFirstClick {
  readonly #box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  /** A text that was already selected once, or has just been typed: clicks only set the cursor. */
  #marked?: string;

  /** Call this for each click on the field. */
  mark({ target }: Event): void {
    const { value, selectionStart, selectionEnd } = this.#box;
    // The panel of suggestions is inside the field, so clicks on its options arrive here too.
    const isOption = (target as Element).closest('mat-option');
    if (isOption || !this.isIn() || value === this.#marked) return;
    this.#marked = value;
    if (selectionStart === selectionEnd) this.#box.select();
  }

  /**
   * Lets the next click select the text again. Call this after the code has changed the text. It
   * also happens when the box loses the focus.
   */
  forget(): void {
    this.#marked = undefined;
  }

  /** Whether the box has the focus. This stays true while the user is in another window. */
  isIn(): boolean {
    return this.#box.ownerDocument.activeElement === this.#box;
  }

  protected keepTyped(): void {
    this.#marked = this.#box.value;
  }

  /**
   * Deselects the text when a click begins, so that the click can set the cursor. In selected text,
   * a tap wouldn't set it at all, and a mouse only after the `click` event.
   */
  protected unmark({ button }: MouseEvent): void {
    if (button) return;
    // Remove an earlier selection: `mark` would think that the user has just made it by dragging.
    if (!this.isIn()) return this.#box.ownerDocument.getSelection()?.removeAllRanges();
    const { value, selectionStart, selectionEnd } = this.#box;
    if (!selectionStart && selectionEnd === value.length) this.#box.setSelectionRange(0, 0);
  }
}
