import {
  Component,
  computed,
  DOCUMENT,
  effect,
  ElementRef,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MAT_DIALOG_DATA } from '@angular/material/dialog';
import { ownTexts } from '@core/config/own-texts';
import { Writes } from '@core/http/writes';
import { RepeatedPresses } from '@core/presses';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';

/** Keys that only scroll the page. */
const SCROLLS = /^(Arrow|Page|Home$|End$)/;

/**
 * A button for dialogs that add something. It shows if a save got no clear reply: saving again
 * might add the same thing twice. A click hides the dialog, and the screen behind it reads its data
 * again, so that the user can check whether the first save arrived. The next click brings the
 * dialog back, as does any key that doesn't scroll.
 */
@Component({
  selector: 'look-behind',
  imports: [MatButton],
  template: `
    @if (isOffered()) {
      <button type="button" [matButton]="isLooking() ? 'filled' : 'text'" (click)="look()">
        {{ isLooking() ? texts().back : texts().look }}
      </button>
    }
  `,
  host: { '[class.looking]': 'isLooking()' },
})
export class LookBehind {
  readonly #writes = inject(Writes);
  readonly #presses = inject(RepeatedPresses);
  readonly #page = inject(DOCUMENT);
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #adds = /^(add|insert)$/i.test(
    asText(fieldOf(inject(MAT_DIALOG_DATA, { optional: true }), 'mode')),
  );
  readonly #formerly = untracked(this.#writes.unanswered);

  protected readonly texts = ownTexts({
    pt: { look: 'Verificar', back: 'Voltar ao formulário' },
    en: { look: 'Check', back: 'Back to the form' },
  });
  protected readonly isLooking = signal(false);
  protected readonly isOffered = computed(
    () => this.#adds && this.#writes.unanswered() > this.#formerly,
  );

  constructor() {
    effect((onCleanup) => {
      if (this.isLooking()) onCleanup(this.#uncover());
    });
  }

  protected look(): void {
    this.#presses.swallowRest();
    this.isLooking.set(true);
    this.#writes.checked.next();
  }

  /**
   * Lets the user scroll the page and screen readers read it. Catches all clicks, so that nothing
   * on the page is used while the dialog is open. Returns the function that ends this.
   */
  #uncover(): () => void {
    const unread = [...this.#page.querySelectorAll('body > [aria-hidden=true]')];
    for (const element of unread) element.removeAttribute('aria-hidden');
    this.#page.querySelector('main')?.focus();
    const listening = new AbortController();
    for (const type of ['mousedown', 'click', 'keydown']) {
      const options = { capture: true, signal: listening.signal };
      this.#page.addEventListener(type, (event) => this.#comeBack(event), options);
    }
    return () => {
      listening.abort();
      for (const element of unread) element.setAttribute('aria-hidden', 'true');
      this.#element.querySelector('button')?.focus();
    };
  }

  #comeBack(event: Event): void {
    if (event instanceof KeyboardEvent && SCROLLS.test(event.key)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    // A "mousedown" is followed by its click, which then brings the dialog back.
    if (event.type !== 'mousedown') this.isLooking.set(false);
  }
}
