import { afterNextRender, DestroyRef, Directive, ElementRef, inject, output } from '@angular/core';
import { MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatInput } from '@angular/material/input';

/**
 * On a box with a suggestion panel: marks its choice at a press, and tells when the user has left the panel
 * without one.
 */
@Directive({
  selector: 'input[kelSuggestionBox]',
  host: {
    autocapitalize: 'off',
    spellcheck: 'false',
    '(mousedown)': 'unmark($event)',
    '(blur)': 'closeIfLeft($event.relatedTarget)',
    // A panel without options does not hear the key.
    '(keydown.escape)': 'trigger.panelOpen || dismissed.emit()',
  },
})
export class SuggestionBox {
  readonly dismissed = output();

  readonly trigger = inject(MatAutocompleteTrigger);
  readonly #box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  readonly #input = inject(MatInput, { optional: true, self: true }) ?? this.#box;
  /** The text that a press has marked since the user came. */
  #marked?: string;

  constructor() {
    const life = inject(DestroyRef);
    afterNextRender(() => {
      // The panel's `closed` would not do: a panel that offers nothing never emits it.
      const closings = this.trigger.panelClosingActions.subscribe((choice) => {
        if (!choice) this.dismissed.emit();
      });
      life.onDestroy(() => closings.unsubscribe());
    });
  }

  show(text: string): void {
    this.#marked = undefined;
    this.#input.value = text;
    // Without this, typing the same text again would not open the panel.
    this.trigger.writeValue(text);
  }

  /**
   * For a press on a choice: the first one marks its text, so that the next key replaces it, and any other
   * sets the cursor. What the user marks by a drag stays so.
   */
  mark({ target }: Event): void {
    const { value, selectionStart, selectionEnd } = this.#box;
    // The panel lies within the field, so its presses come here too.
    const isOption = (target as Element).closest('mat-option');
    if (isOption || !this.#isIn() || value === this.#marked) return;
    this.#marked = value;
    if (selectionStart === selectionEnd) this.#box.select();
  }

  /** Within a selection a finger sets no cursor, and a mouse does so only after its click. */
  protected unmark({ button }: MouseEvent): void {
    if (button) return;
    // That of an earlier visit would pass for a drag.
    if (!this.#isIn()) return this.#box.ownerDocument.getSelection()?.removeAllRanges();
    const { value, selectionStart, selectionEnd } = this.#box;
    if (selectionStart || selectionEnd !== value.length) return;
    this.#marked = value;
    this.#box.setSelectionRange(0, 0);
  }

  /**
   * Material waits for Tab or the end of a click. A phone's "next" key sends neither, and a save
   * button would act on the half-typed text first.
   */
  protected closeIfLeft(next: EventTarget | null): void {
    const panel: Element | undefined = this.trigger.autocomplete.panel?.nativeElement;
    // Only the window was left.
    if (this.#isIn()) return;
    this.#marked = undefined;
    // A press on the panel's scroll bar gives the focus to nothing. So do some browsers' buttons.
    const isInside =
      next instanceof Element
        ? next.contains(this.#box) || panel?.contains(next)
        : panel?.matches(':hover');
    if (isInside) return;
    this.trigger.closePanel();
    this.dismissed.emit();
  }

  #isIn(): boolean {
    return this.#box.ownerDocument.activeElement === this.#box;
  }
}
