import { DOCUMENT, inject, Injectable, signal } from '@angular/core';

export interface UnsavedForm {
  isUnsaved(): boolean;
  /**
   * Whether a save is under way. It goes on if the user opens another screen, so they aren't asked
   * then. The browser still asks before it closes the page.
   */
  submitting?(): boolean;
  /**
   * Drops the typed text, once the user has agreed to lose it. Only for a form that keeps this text
   * when the user goes to another screen.
   */
  forget?(): void;
}

/** Knows the forms on the page, and asks the user before unsaved changes are lost. */
@Injectable({ providedIn: 'root' })
export class UnsavedForms {
  readonly #window = inject(DOCUMENT).defaultView;
  readonly #forms = new Set<UnsavedForm>();
  readonly #asking = signal(false);
  #answer?: Promise<boolean>;
  /** The user has agreed: don't ask again when a guard then redirects to yet another screen. */
  #agreed = false;

  /**
   * Asks the user. `LeaveQuestion` sets this later, since the sign-in page must not load dialogs.
   * Until then, every form may be left without a question.
   */
  question?: () => Promise<boolean>;
  /** True while the question is open. The layout then keeps showing the form, not a spinner. */
  readonly asking = this.#asking.asReadonly();

  /** Registers a form. Returns the function that removes it. */
  add(form: UnsavedForm): () => void {
    if (!this.#forms.size) this.#window?.addEventListener('beforeunload', this.#askBrowser);
    this.#forms.add(form);
    return () => this.#remove(form);
  }

  isAny(): boolean {
    return [...this.#forms].some((form) => form.isUnsaved());
  }

  /** Whether the open screen may be closed. Asks the user if there are unsaved changes. */
  mayLeave(): Promise<boolean> {
    return this.#askIf(() => true);
  }

  /**
   * Whether the user may go to another screen. Doesn't ask about a form that has `forget`, since it
   * keeps its text until they return.
   */
  mayGoOn(): Promise<boolean> {
    return this.#askIf((form) => !form.forget);
  }

  /** Stops asking about the open forms, for example because their user has signed out. */
  removeAll(): void {
    for (const form of [...this.#forms]) this.#remove(form);
  }

  async #askIf(counts: (form: UnsavedForm) => boolean): Promise<boolean> {
    const lost = [...this.#forms].filter(
      (form) => counts(form) && form.isUnsaved() && !form.submitting?.(),
    );
    if (!this.question || this.#agreed || !lost.length) return true;
    this.#asking.set(true);
    // While the question is open, another attempt, such as a second click on "back", shares it.
    this.#answer ??= this.question().finally(() => {
      this.#answer = undefined;
      this.#asking.set(false);
    });
    const mayLeave = await this.#answer;
    if (!mayLeave) return false;
    for (const form of lost) form.forget?.();
    this.#agreeUntilNextPress();
    return true;
  }

  #agreeUntilNextPress(): void {
    this.#agreed = true;
    const end = () => (this.#agreed = false);
    for (const press of ['pointerdown', 'keydown']) {
      this.#window?.addEventListener(press, end, { capture: true, once: true });
    }
  }

  #remove(form: UnsavedForm): void {
    this.#forms.delete(form);
    if (!this.#forms.size) this.#window?.removeEventListener('beforeunload', this.#askBrowser);
  }

  readonly #askBrowser = (event: BeforeUnloadEvent): void => {
    if (this.isAny()) event.preventDefault();
  };
}
