import { DOCUMENT, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, Subject } from 'rxjs';
import { ownTexts } from './config/own-texts';
import { UNREACHABLE_TEXTS } from './http/api-response';
import { MessageBar } from './message-bar/message-bar';
import { HARMLESS, swallow } from './presses';

/** By then whoever pressed has turned to something else. */
const LONGEST_MS = 20_000;
/** What begins something. In a team's calendar an event may be a mere strip, for the pointer alone. */
const PRESSABLE = 'button, a, [role=button], .strip, [aria-haspopup=dialog]';
/** What asks the server itself before it acts, or shows other things. */
const LEADS_ON = '[role=tab], [data-asks]';
/** What changes a field, and fires no `input` event. */
const CHOICE = 'mat-option, .mat-calendar-body-cell';
/** What only fills in a form is free too. */
const FREE = `${HARMLESS}, ${LEADS_ON}`;

/** Until it is known whether the screen still holds, a press in it waits: nobody begins with what is old. */
@Injectable({ providedIn: 'root' })
export class HeldPresses {
  readonly #page = inject(DOCUMENT);
  readonly #bar = inject(MessageBar);
  readonly #unreachable = ownTexts(UNREACHABLE_TEXTS);
  readonly #changed = ownTexts({
    pt: 'Entretanto houve alterações. Veja-as e tente de novo.',
    en: 'Something has changed meanwhile. Take a look, and try again.',
  });
  readonly #waiting = signal<HTMLElement | undefined>(undefined);
  readonly #held = new Subject<void>();
  #isOn = false;
  #end?: ReturnType<typeof setTimeout>;

  /** What was pressed last. */
  readonly waiting = this.#waiting.asReadonly();
  /** Emits when a press begins to wait. */
  readonly held = this.#held.asObservable();

  constructor() {
    this.#hear('click', (press) => {
      const target = press.target as Element;
      // What waits may stand for something else by now.
      if (target.closest(LEADS_ON)) this.#setWaiting(undefined);
      if (target.closest(CHOICE)) this.#giveUp();
      const pressed = this.#isOn && this.#pressedIn(target);
      if (!pressed) return;
      swallow(press);
      this.#setWaiting(pressed);
      this.#held.next();
    });
    // What is typed or chosen after the press must not go out with it.
    this.#hear('input', () => this.#giveUp());
  }

  hold(): void {
    this.#isOn = true;
  }

  /** What the press that waits was meant for may have changed. */
  drop(): void {
    this.#giveUp();
    this.letGo(false);
  }

  /** The press that waits acts now, or is dropped with its screen. */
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

  /** The screen's button under `target`, if it must wait. */
  #pressedIn(target: Element): HTMLElement | null | undefined {
    // A menu lies beside the page, and only its button tells whose it is.
    const menu = target.closest('[role=menu]');
    const origin = menu ? this.#page.querySelector(`[aria-controls="${menu.id}"]`) : target;
    const isOfScreen = origin?.closest(`kel-header, main, ${FREE}`)?.matches('main');
    return isOfScreen ? target.closest<HTMLElement>(PRESSABLE) : undefined;
  }
}
