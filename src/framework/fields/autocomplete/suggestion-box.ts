import { afterNextRender, DestroyRef, Directive, ElementRef, inject, output } from '@angular/core';
import { MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatInput } from '@angular/material/input';
import { MarkedAtPress } from '../marked-at-press';

/** On a box with a suggestion panel: tells when the user has left the panel without a choice. */
@Directive({
  selector: 'input[kelSuggestionBox]',
  hostDirectives: [MarkedAtPress],
  host: {
    autocapitalize: 'off',
    autocorrect: 'off',
    spellcheck: 'false',
    '(blur)': 'closeIfLeft($event.relatedTarget)',
    // A panel without options does not hear the key.
    '(keydown.escape)': 'trigger.panelOpen || dismissed.emit()',
  },
})
export class SuggestionBox {
  readonly dismissed = output();

  readonly trigger = inject(MatAutocompleteTrigger);
  readonly marking = inject(MarkedAtPress);
  readonly #box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  readonly #input = inject(MatInput, { optional: true, self: true }) ?? this.#box;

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
    this.marking.forget();
    this.#input.value = text;
    // Without this, typing the same text again would not open the panel.
    this.trigger.writeValue(text);
  }

  /**
   * Material waits for Tab or the end of a click. A phone's "next" key sends neither, and a save
   * button would act on the half-typed text first.
   */
  protected closeIfLeft(next: EventTarget | null): void {
    const panel: Element | undefined = this.trigger.autocomplete.panel?.nativeElement;
    // Only the window was left.
    if (this.marking.isIn()) return;
    // A press on the panel's scroll bar gives the focus to nothing. So do some browsers' buttons.
    const isInside =
      next instanceof Element
        ? next.contains(this.#box) || panel?.contains(next)
        : panel?.matches(':hover');
    if (isInside) return;
    this.trigger.closePanel();
    this.dismissed.emit();
  }
}
