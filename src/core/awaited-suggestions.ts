import { hasModifierKey } from '@angular/cdk/keycodes';
import {
  afterNextRender,
  afterRenderEffect,
  Directive,
  ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
} from '@angular/core';
import { MatAutocompleteTrigger } from '@angular/material/autocomplete';
import type { MatOption } from '@angular/material/core';

const ARROWS = ['ArrowUp', 'ArrowDown'];

/**
 * Decides which of a text box's suggestions is active, so that Enter selects it: the one that the
 * text names, or else the first, if the panel has `autoActiveFirstOption`. While the suggestions
 * for the text are loading, none is active, and Enter waits for them.
 */
@Directive({
  selector: 'input[kelAwaiting], input[kelMeant]',
  host: { '(input)': 'startOver()' },
})
export class AwaitedSuggestions<T> {
  /**
   * Whether suggestions are loading. Enter and the arrow keys read this, so set it as soon as a
   * search starts.
   */
  readonly awaiting = input((): boolean => false, { alias: 'kelAwaiting' });
  /** The value of the option that the typed text names, for example by its code or full name. */
  readonly kelMeant = input((): T | undefined => undefined);
  /**
   * Whether loading the suggestions has failed. The options are then those of an earlier text, so
   * the first or only one isn't selected automatically.
   */
  readonly kelLost = input((): boolean => false);
  /**
   * After an Enter that had to wait for the suggestions, emits the option that the text names, or
   * the only one. With several others it emits nothing, since the user hasn't seen them yet.
   */
  readonly entered = output<T>();
  /** Emits the text when Enter starts to wait for suggestions, and "" when Escape cancels that. */
  readonly enterHeld = output<string>();

  readonly #trigger = inject(MatAutocompleteTrigger);
  readonly #box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  readonly #text = signal('');
  /** The text whose suggestions are rendered. That happens a moment after they arrive. */
  #renderedText: string | undefined = '';
  readonly #enteredText = signal<string | undefined>(undefined);
  /** An arrow key was pressed, and Material is about to activate the next option. */
  #isMoving = false;
  /** The option that the user has moved to with the arrow keys. */
  #moved: MatOption | null = null;

  constructor() {
    // Runs before Material's own listener, which would select the active option.
    this.#box.addEventListener('keydown', (event) => this.#hold(event), { capture: true });
    afterNextRender(() => {
      const { opened, optionActivated } = this.#trigger.autocomplete;
      opened.subscribe(() => (this.startOver(), this.#activate()));
      optionActivated.subscribe(({ option }) => {
        if (this.#isMoving && option) this.#moved = option;
        // Material activates the first option, or none, a moment after the options have changed. So
        // activate ours again.
        else this.#activate();
        this.#isMoving = false;
      });
    });
    afterRenderEffect(() => {
      const text = this.#text();
      this.#renderedText = this.awaiting()() ? undefined : text;
      this.kelMeant()();
      this.#enteredText();
      untracked(() => (this.#activate(), this.#takeEntered()));
    });
  }

  protected startOver(): void {
    this.#isMoving = false;
    this.#moved = null;
    this.#text.set(this.#box.value);
  }

  #isAwaiting(): boolean {
    return this.awaiting()() || this.#text() !== this.#renderedText;
  }

  #hold(event: KeyboardEvent): void {
    if (event.key === 'Escape') return this.#wait('');
    const isArrow = ARROWS.includes(event.key);
    if ((!isArrow && event.key !== 'Enter') || hasModifierKey(event)) return;
    if (!this.#isAwaiting()) {
      this.#isMoving = isArrow && this.#trigger.panelOpen;
      return;
    }
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!isArrow) this.#wait(this.#box.value);
  }

  #wait(text: string): void {
    this.#enteredText.set(text);
    this.enterHeld.emit(text);
  }

  #activate(): void {
    const { autocomplete, panelOpen } = this.#trigger;
    if (!panelOpen) return;
    const hasFirst = autocomplete.autoActiveFirstOption && !this.kelLost()();
    const first = hasFirst ? this.#options()[0] : undefined;
    const moved = this.#options().find((option) => option === this.#moved);
    const active = this.#isAwaiting() ? undefined : (moved ?? this.#meantOption() ?? first);
    autocomplete._keyManager.setActiveItem(active ?? -1);
  }

  #takeEntered(): void {
    const text = this.#enteredText();
    if (text === undefined || this.#isAwaiting()) return;
    this.#enteredText.set(undefined);
    const isLeft = this.#box.ownerDocument.activeElement !== this.#box;
    const [only, ...others] = this.kelLost()() ? [] : this.#options();
    const taken = this.#meantOption() ?? (others.length ? undefined : only);
    if (!taken || !text || text !== this.#box.value || isLeft) return;
    this.entered.emit(taken.value as T);
    this.#trigger.closePanel();
  }

  #options() {
    return this.#trigger.autocomplete.options.filter(({ disabled }) => !disabled);
  }

  #meantOption() {
    const meant = this.kelMeant()();
    return this.#options().find(({ value }) => value === meant);
  }
}
