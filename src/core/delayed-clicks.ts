import { DOCUMENT, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, Subject } from 'rxjs';
import { ownTexts } from './config/own-texts';
import { UNREACHABLE_TEXTS } from './http/api-response';
import { MessageBar } from './message-bar/message-bar';
import { HARMLESS, swallow } from './presses';

/** How long a click may wait. After that, the user no longer expects it to act. */
const LONGEST_MS = 20_000;
/**
 * Elements that start an action. In a team's calendar, a `.strip` without an event isn't a button,
 * but a click on it may open the day's other events.
 */
const PRESSABLE = 'button, a, [role=button], .strip, [aria-haspopup=dialog]';
/** Clicks on these only change what the screen shows, or ask the server themselves first. */
const NEEDS_NO_CHECK = '[role=tab], [data-asks]';
/** Elements that change a field without an `input` event. */
const CHOICE = 'mat-option, .mat-calendar-body-cell';
/** Elements whose clicks never wait. */
const FREE = `${HARMLESS}, ${NEEDS_NO_CHECK}`;

/**
 * Delays clicks on the screen while `ChangedElsewhere` checks whether its data is still up to date,
 * so that nobody acts on old data.
 */
@Injectable({ providedIn: 'root' })
export class DelayedClicks {
  readonly #page = inject(DOCUMENT);
  readonly #bar = inject(MessageBar);
  readonly #unreachable = ownTexts(UNREACHABLE_TEXTS);
  readonly #changed = ownTexts({
    pt: 'Os dados mudaram entretanto. Verifique-os e tente de novo.',
    en: 'The data has changed meanwhile. Check it and try again.',
  });
  readonly #waiting = signal<HTMLElement | undefined>(undefined);
  readonly #held = new Subject<void>();
  #isOn = false;
  #end?: ReturnType<typeof setTimeout>;

  /** The clicked element that waits, if any. */
  readonly waiting = this.#waiting.asReadonly();
  /** Emits when a click starts to wait. */
  readonly held = this.#held.asObservable();

  constructor() {
    this.#hear('click', (press) => {
      const target = press.target as Element;
      // This click changes what the screen shows, so the waiting click may no longer fit.
      if (target.closest(NEEDS_NO_CHECK)) this.#setWaiting(undefined);
      if (target.closest(CHOICE)) this.#giveUp();
      const pressed = this.#isOn && this.#buttonToDelay(target);
      if (!pressed) return;
      swallow(press);
      this.#setWaiting(pressed);
      this.#held.next();
    });
    // The waiting click must not send what the user typed or chose after it.
    this.#hear('input', () => this.#giveUp());
  }

  hold(): void {
    this.#isOn = true;
  }

  /** Ends the wait. Drops a waiting click, and tells the user that the data has changed. */
  drop(): void {
    this.#giveUp();
    this.letGo(false);
  }

  /** Ends the wait. The waiting click now takes effect if `acts` is true, else it's dropped. */
  letGo(acts: boolean): void {
    const pressed = this.#waiting();
    this.#isOn = false;
    this.#setWaiting(undefined);
    if (acts) pressed?.click();
  }

  #hear(type: string, act: (event: Event) => void): void {
    fromEvent(this.#page, type, { capture: true }).pipe(takeUntilDestroyed()).subscribe(act);
  }

  #giveUp(): void {
    if (this.#waiting()) this.#bar.show({ message: this.#changed(), status: 0 });
    this.#setWaiting(undefined);
  }

  #setWaiting(pressed: HTMLElement | undefined): void {
    clearTimeout(this.#end);
    this.#waiting.set(pressed);
    if (!pressed) return;
    this.#end = setTimeout(() => {
      this.#waiting.set(undefined);
      this.#bar.show({ message: this.#unreachable(), status: -1 });
    }, LONGEST_MS);
  }

  /** The button that was clicked at `target`, if its click must wait. */
  #buttonToDelay(target: Element): HTMLElement | null | undefined {
    // A menu is rendered outside `main`: see whether the button that opened it is inside.
    const menu = target.closest('[role=menu]');
    const origin = menu ? this.#page.querySelector(`[aria-controls="${menu.id}"]`) : target;
    const isOfScreen = origin?.closest(`kel-header, main, ${FREE}`)?.matches('main');
    return isOfScreen ? target.closest<HTMLElement>(PRESSABLE) : undefined;
  }
}
