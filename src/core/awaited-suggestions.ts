import { hasModifierKey } from '@angular/cdk/keycodes';
import {
  afterRenderEffect,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
} from '@angular/core';
import { MatAutocompleteTrigger } from '@angular/material/autocomplete';

const CHOOSING_KEYS = ['Enter', 'ArrowUp', 'ArrowDown'];

/**
 * On a box whose suggestions are searched for each text. Until the answer to the text that stands
 * there has come, the panel still shows those for an earlier one: none of them is active, and Enter
 * waits. Its `mat-autocomplete` needs `[autoActiveFirstOption]` off for as long.
 */
@Directive({ selector: 'input[kelAwaiting]' })
export class AwaitedSuggestions {
  /** Asked at each key, so it must know of a search from the moment it starts. */
  readonly awaiting = input.required<() => boolean>({ alias: 'kelAwaiting' });
  /** Enter was pressed before the answer, which has come now. */
  readonly entered = output();

  readonly #trigger = inject(MatAutocompleteTrigger);
  readonly #box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  #wasAwaiting = false;
  /** A signal, since an answer may come before the page was drawn waiting for it. */
  readonly #enteredText = signal<string | undefined>(undefined);

  constructor() {
    // Ahead of Material's own listener, which would take the active option.
    const hold = (event: KeyboardEvent) => this.#hold(event);
    this.#box.addEventListener('keydown', hold, { capture: true });
    inject(DestroyRef).onDestroy(() =>
      this.#box.removeEventListener('keydown', hold, { capture: true }),
    );
    afterRenderEffect(() => {
      const awaiting = this.awaiting()();
      this.#enteredText();
      untracked(() => this.#follow(awaiting));
    });
  }

  #hold(event: KeyboardEvent): void {
    if (!CHOOSING_KEYS.includes(event.key) || hasModifierKey(event)) return;
    if (!this.awaiting()()) {
      // Material does so a moment after it has drawn the options.
      if (event.key === 'Enter' && !this.#trigger.activeOption) this.#activateFirst();
      return;
    }
    event.preventDefault();
    event.stopImmediatePropagation();
    if (event.key === 'Enter') this.#enteredText.set(this.#box.value);
  }

  #follow(awaiting: boolean): void {
    if (awaiting) this.#trigger.autocomplete._keyManager.setActiveItem(-1);
    else if (this.#wasAwaiting || this.#enteredText() !== undefined) {
      // Material activates the first option only when the options have changed.
      this.#activateFirst();
      const isMeant = this.#enteredText() === this.#box.value;
      this.#enteredText.set(undefined);
      if (isMeant && this.#box.ownerDocument.activeElement === this.#box) this.entered.emit();
    }
    this.#wasAwaiting = awaiting;
  }

  #activateFirst(): void {
    const { autocomplete, panelOpen } = this.#trigger;
    if (!panelOpen || !autocomplete.autoActiveFirstOption) return;
    const first = autocomplete.options.toArray().findIndex(({ disabled }) => !disabled);
    autocomplete._keyManager.setActiveItem(first);
  }
}
