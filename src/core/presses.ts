// Why did this press do nothing? What swallows presses on any screen, or moves the focus before they
// act, stands here. docs/architecture.md names the few others.
import { DOCUMENT, inject, Injectable } from '@angular/core';
import { fromEvent, merge, take } from 'rxjs';

/** How far apart the two taps of a double tap may lie. */
const TAP_MS = 500;
const TAP_PX = 40;

/**
 * Keeps the rest of a double click, a double tap or a held key away from the dialog that its first
 * press has opened, where it would dismiss or answer it, and from what has come to stand in the place
 * of something closed or removed.
 */
@Injectable({ providedIn: 'root' })
export class RepeatedPresses {
  #last?: PointerEvent;
  #swallows = false;

  constructor() {
    const page = inject(DOCUMENT);
    const first = { capture: true };
    page.addEventListener('click', (press) => this.#followClick(press as PointerEvent), first);
    page.addEventListener('keydown', (key) => this.#followKey(key), first);
  }

  /** The press under way has opened, closed or removed something. */
  swallowRest(): void {
    this.#swallows = true;
  }

  #followClick(press: PointerEvent): void {
    // Clicks without a count come from keys and scripts.
    if (!press.detail) return;
    const isRest = repeats(press, this.#last);
    this.#last = press;
    if (!isRest) this.#swallows = false;
    else if (this.#swallows) swallow(press);
  }

  #followKey(key: KeyboardEvent): void {
    if (!key.repeat) this.#swallows = false;
    else if (this.#swallows && (key.key === 'Enter' || key.key === ' ')) swallow(key);
  }
}

/** Only a mouse counts its clicks on every device. Taps are recognised by their time and place. */
function repeats(press: PointerEvent, last: PointerEvent | undefined): boolean {
  if (press.pointerType === 'mouse' || press.detail > 1) return press.detail > 1;
  if (!last || press.timeStamp - last.timeStamp > TAP_MS) return false;
  return Math.hypot(press.clientX - last.clientX, press.clientY - last.clientY) < TAP_PX;
}

/** What still hears a click that is swallowed elsewhere: it fills in the form, or gives it up. */
export const HARMLESS = [
  '.kel-input, mat-form-field, kel-ng-ui-field, fieldset, [data-gives-up]',
  'kel-ng-ui-file-button-mobile, kel-ng-ui-file-upload-mobile, kel-ng-ui-file-uploader',
].join();

/**
 * By this press the user has left a look-up whose text fitted nothing and has gone. They have to
 * see that first, so the press neither sends the form nor hides it: its click doesn't arrive.
 */
export function swallowClick(): void {
  const acts = ['click', 'pointerdown', 'keydown'].map((name) =>
    fromEvent<UIEvent>(window, name, { capture: true }),
  );
  merge(...acts)
    .pipe(take(1))
    .subscribe((event) => {
      // A click without a count comes from a script or an aid, and is no part of that press.
      if (event.type !== 'click' || !event.detail) return;
      if (event.target instanceof Element && event.target.closest(HARMLESS)) return;
      swallow(event);
    });
}

/**
 * What is typed becomes a value once its box is left. On some phones a press on a button leaves the
 * focus in the box: there it is taken away before the button acts.
 */
@Injectable({ providedIn: 'root' })
export class PressLeavesBox {
  constructor() {
    const page = inject(DOCUMENT);
    let pressed: EventTarget | null;
    page.addEventListener('mousedown', ({ target }) => (pressed = target));
    page.addEventListener('mouseup', ({ target }) => {
      const box = page.activeElement;
      if (target !== pressed || !(target instanceof Element) || !box?.matches('input, textarea')) {
        return;
      }
      const button = target.closest('button, [role=tab]');
      // A button of the field itself, such as that of a date's calendar, leaves nothing.
      const isOwn = box.closest('mat-form-field')?.contains(button);
      if (button && !isOwn) (box as HTMLElement).blur();
    });
  }
}

export function swallow(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
