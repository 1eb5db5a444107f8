import { Directive, ElementRef, inject } from '@angular/core';

/**
 * On the box of what is a whole, such as a choice, a time or a date: the first press marks its text, so
 * that the next key replaces it, and any other sets the cursor. What the user marks by a drag stays so,
 * and a press into what they have just typed corrects that.
 */
@Directive({
  selector: 'input[kelMarkedAtPress]',
  host: {
    '(mousedown)': 'unmark($event)',
    '(input)': 'keepTyped()',
    '(blur)': 'isIn() || forget()',
  },
})
export class MarkedAtPress {
  readonly #box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  /** The text into which presses only set the cursor. */
  #marked?: string;

  /** For a press on the field. */
  mark({ target }: Event): void {
    const { value, selectionStart, selectionEnd } = this.#box;
    // A panel lies within the field, so its presses come here too.
    const isOption = (target as Element).closest('mat-option');
    if (isOption || !this.isIn() || value === this.#marked) return;
    this.#marked = value;
    if (selectionStart === selectionEnd) this.#box.select();
  }

  /** The box shows another text, or was left. */
  forget(): void {
    this.#marked = undefined;
  }

  /** Also while only the window was left. */
  isIn(): boolean {
    return this.#box.ownerDocument.activeElement === this.#box;
  }

  protected keepTyped(): void {
    this.#marked = this.#box.value;
  }

  /** Within a selection a finger sets no cursor, and a mouse does so only after its click. */
  protected unmark({ button }: MouseEvent): void {
    if (button) return;
    // That of an earlier visit would pass for a drag.
    if (!this.isIn()) return this.#box.ownerDocument.getSelection()?.removeAllRanges();
    const { value, selectionStart, selectionEnd } = this.#box;
    if (!selectionStart && selectionEnd === value.length) this.#box.setSelectionRange(0, 0);
  }
}
