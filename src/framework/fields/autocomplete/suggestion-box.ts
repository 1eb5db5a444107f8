import { afterNextRender, DestroyRef, Directive, ElementRef, inject, output } from '@angular/core';
import { MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatInput } from '@angular/material/input';
import { SelectOnFirstClick } from '../select-on-first-click';

/**
 * For a box with suggestions. Emits `dismissed` when the user closes them without choosing one, or
 * leaves the box.
 */
@Directive({
  selector: 'input[kelSuggestionBox]',
  hostDirectives: [SelectOnFirstClick],
  host: {
    autocapitalize: 'off',
    autocorrect: 'off',
    spellcheck: 'false',
    '(blur)': 'closeIfLeft($event.relatedTarget)',
    // While there are no options, Material ignores Escape.
    '(keydown.escape)': 'trigger.panelOpen || dismissed.emit()',
  },
})
export class SuggestionBox {
  readonly dismissed = output();

  readonly trigger = inject(MatAutocompleteTrigger);
  readonly marking = inject(SelectOnFirstClick);
  readonly #box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  readonly #input = inject(MatInput, { optional: true, self: true }) ?? this.#box;

  constructor() {
    const life = inject(DestroyRef);
    afterNextRender(() => {
      // Not the panel's `closed`, which is never emitted if there are no options.
      const closings = this.trigger.panelClosingActions.subscribe((choice) => {
        if (!choice) this.dismissed.emit();
      });
      life.onDestroy(() => closings.unsubscribe());
    });
  }

  show(text: string): void {
    this.marking.forget();
    this.#input.value = text;
    // Without this, typing the same text again would not open the panel.
    this.trigger.writeValue(text);
  }

  /**
   * Closes the panel as soon as the box loses the focus. Material does so only after Tab or a whole
   * click: a phone's "next" key sends neither, and a save button would act before the half-typed
   * text is settled.
   */
  protected closeIfLeft(next: EventTarget | null): void {
    const panel: Element | undefined = this.trigger.autocomplete.panel?.nativeElement;
    // The user has only switched to another window.
    if (this.marking.isIn()) return;
    // No element gets the focus after a click on the panel's scroll bar, nor, in some browsers,
    // after a click on a button. `:hover` tells the two apart.
    const isInside =
      next instanceof Element
        ? next.contains(this.#box) || panel?.contains(next)
        : panel?.matches(':hover');
    if (isInside) return;
    this.trigger.closePanel();
    this.dismissed.emit();
  }
}
