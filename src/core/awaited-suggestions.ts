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

const ARROWS = ['ArrowUp', 'ArrowDown'];

/**
 * On a box with suggestions: says which of them is active, and so taken by Enter. It is the one that
 * the text names, else the first where the panel has `autoActiveFirstOption`. Until the answer to the
 * text has come and is drawn, none is, and Enter waits.
 */
@Directive({
  selector: 'input[kelAwaiting], input[kelMeant]',
  host: { '(input)': 'startOver()' },
})
export class AwaitedSuggestions<T> {
  /** Asked at each key, so it must know of a search from the moment it starts. */
  readonly awaiting = input((): boolean => false, { alias: 'kelAwaiting' });
  /** The option's value that the text means as it stands: its code or whole name, for example. */
  readonly kelMeant = input((): T | undefined => undefined);
  /**
   * The answer to the text is lost, and the options are still those of an earlier text. Of these none is
   * taken but by the user's own hand.
   */
  readonly kelLost = input((): boolean => false);
  /**
   * What Enter takes where it was pressed before the answer, once that has come: the option that
   * the text names, or the only one. Of several others the user has seen none, so none is taken.
   */
  readonly entered = output<T>();
  /** The text on which Enter was pressed before the answer, for which it waits. "" calls that off. */
  readonly enterHeld = output<string>();

  readonly #trigger = inject(MatAutocompleteTrigger);
  readonly #box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  readonly #text = signal('');
  /**
   * The text to which the options in the page belong. An answer arrives a moment before its options
   * are drawn.
   */
  #drawn: string | undefined = '';
  readonly #enteredText = signal<string | undefined>(undefined);
  /** The user has gone to another option by key. */
  #hasMoved = false;

  constructor() {
    // Ahead of Material's own listener, which would take the active option.
    this.#box.addEventListener('keydown', (event) => this.#hold(event), { capture: true });
    afterNextRender(() => {
      const { opened, optionActivated } = this.#trigger.autocomplete;
      opened.subscribe(() => (this.startOver(), this.#activate()));
      // Material knows only the first option, and goes back to it whenever the options have changed.
      optionActivated.subscribe(() => this.#activate());
    });
    afterRenderEffect(() => {
      const text = this.#text();
      this.#drawn = this.awaiting()() ? undefined : text;
      this.kelMeant()();
      this.#enteredText();
      untracked(() => (this.#activate(), this.#takeEntered()));
    });
  }

  protected startOver(): void {
    this.#hasMoved = false;
    this.#text.set(this.#box.value);
  }

  #isAwaiting(): boolean {
    return this.awaiting()() || this.#text() !== this.#drawn;
  }

  #hold(event: KeyboardEvent): void {
    if (event.key === 'Escape') return this.#wait('');
    const isArrow = ARROWS.includes(event.key);
    if ((!isArrow && event.key !== 'Enter') || hasModifierKey(event)) return;
    if (!this.#isAwaiting()) {
      this.#hasMoved ||= isArrow && this.#trigger.panelOpen;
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
    if (!panelOpen || this.#hasMoved) return;
    const hasFirst = autocomplete.autoActiveFirstOption && !this.kelLost()();
    const first = hasFirst ? this.#options()[0] : undefined;
    const active = this.#isAwaiting() ? undefined : (this.#meantOption() ?? first);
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
