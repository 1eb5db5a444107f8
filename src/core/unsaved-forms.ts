import { DOCUMENT, inject, Injectable, signal } from '@angular/core';

export interface UnsavedForm {
  isUnsaved(): boolean;
  /** A save is under way, and goes on when the form is left. */
  submitting?(): boolean;
  /** What was typed is there again when the user comes back. This drops it, once they have agreed. */
  forget?(): void;
}

/** Knows the forms on the page, and asks before changes that nobody has saved are lost. */
@Injectable({ providedIn: 'root' })
export class UnsavedForms {
  readonly #window = inject(DOCUMENT).defaultView;
  readonly #forms = new Set<UnsavedForm>();
  readonly #asking = signal(false);
  #answer?: Promise<boolean>;
  /** What follows by itself after a "yes", such as a guard leading on, asks nothing more. */
  #agreed = false;

  /** Comes with the portal, so that the sign-in page needs no dialogs. */
  question?: () => Promise<boolean>;
  /** While on, the form stays in view behind the question. */
  readonly asking = this.#asking.asReadonly();

  /** Gives the function that takes the form off again. */
  add(form: UnsavedForm): () => void {
    if (!this.#forms.size) this.#window?.addEventListener('beforeunload', this.#askBrowser);
    this.#forms.add(form);
    return () => this.#remove(form);
  }

  /** Is anything unsaved here? */
  isAny(): boolean {
    return [...this.#forms].some((form) => form.isUnsaved());
  }

  /** Whether the open screen may be taken down: at once without changes, else as the user answers. */
  mayLeave(): Promise<boolean> {
    return this.#askIf(() => true);
  }

  /**
   * Whether the user may go to another screen. That loses nothing in a form that can `forget`: what
   * was typed there waits for their return.
   */
  mayGoOn(): Promise<boolean> {
    return this.#askIf((form) => !form.forget);
  }

  /** The person has changed: their forms must go, and nobody is asked any more. */
  letGo(): void {
    for (const form of [...this.#forms]) this.#remove(form);
  }

  async #askIf(counts: (form: UnsavedForm) => boolean): Promise<boolean> {
    const lost = [...this.#forms].filter(
      (form) => counts(form) && form.isUnsaved() && !form.submitting?.(),
    );
    if (!this.question || this.#agreed || !lost.length) return true;
    this.#asking.set(true);
    // One question serves all who ask while it stands, such as a second press on "back".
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
