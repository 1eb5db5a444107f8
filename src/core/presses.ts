// Does a click do nothing? Look here first: this file contains what swallows clicks on any screen,
// or moves the focus before they act. docs/architecture.md lists the few other places.
import { DOCUMENT, inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { fromEvent, merge, take } from 'rxjs';

/** How far apart the two taps of a double tap may lie. */
const TAP_MS = 500;
const TAP_PX = 40;
/** The second tap of most double taps comes sooner than this. */
const NEXT_TAP_MS = 300;

/**
 * Once a click has opened, closed or removed something, swallows the rest of the same double click,
 * double tap or held key. It would otherwise hit the new dialog, or whatever is now in that place.
 */
@Injectable({ providedIn: 'root' })
export class RepeatedPresses {
  #last?: PointerEvent;
  /** The menu, list or dialog that contains what was clicked first. */
  #overlay?: Element | null;
  #swallows = false;

  constructor() {
    const page = inject(DOCUMENT);
    const first = { capture: true };
    page.addEventListener('click', (press) => this.#followClick(press as PointerEvent), first);
    page.addEventListener('keydown', (key) => this.#followKey(key), first);
    // If a double click opens a screen, its second click must not act there.
    inject(Router).events.subscribe((event) => {
      if (event instanceof NavigationEnd) this.swallowRest();
    });
  }

  /** Call this when the current click or key has opened, closed or removed something. */
  swallowRest(): void {
    this.#swallows = true;
  }

  #followClick(press: PointerEvent): void {
    // Clicks whose `detail` is 0 come from keys and scripts.
    if (!press.detail) return;
    const last = this.#last;
    this.#last = press;
    const target = press.target as Element;
    if (!repeats(press, last)) {
      this.#swallows = false;
      this.#overlay = target.closest('.cdk-overlay-pane');
      return;
    }
    // The first click has opened a menu or a list of options, which the second would close again.
    const isOutside = target.matches('.cdk-overlay-backdrop');
    // The first click has chosen an entry, which closed its list. The second would hit what was below.
    const isBelow = this.#overlay?.contains(target) === false && !opensNextField(press, last);
    if (this.#swallows || isOutside || isBelow) swallow(press);
  }

  #followKey(key: KeyboardEvent): void {
    if (!key.repeat) this.#swallows = false;
    else if (this.#swallows && (key.key === 'Enter' || key.key === ' ')) swallow(key);
  }
}

/**
 * Whether this click belongs to the same double click or double tap as the last one. Not every
 * device counts taps in `detail`, so they are compared by time and place.
 */
function repeats(press: PointerEvent, last: PointerEvent | undefined): boolean {
  if (press.pointerType === 'mouse' || press.detail > 1) return press.detail > 1;
  if (!last || press.timeStamp - last.timeStamp > TAP_MS) return false;
  return Math.hypot(press.clientX - last.clientX, press.clientY - last.clientY) < TAP_PX;
}

/**
 * Whether this tap is meant for the next field with a list or a calendar. An open list covers that
 * field, and quick users tap there as soon as they have chosen an entry.
 */
const opensNextField = ({ pointerType, timeStamp, target }: PointerEvent, last?: PointerEvent) =>
  pointerType !== 'mouse' &&
  timeStamp - (last?.timeStamp ?? 0) >= NEXT_TAP_MS &&
  !!(target as Element).closest('mat-form-field:has(mat-select, mat-datepicker-toggle)');

/**
 * Elements that only fill in the form, or cancel it. `swallowClick` and `DelayedClicks` let every
 * click on them through.
 */
export const HARMLESS = [
  '.kel-input, mat-form-field, kel-ng-ui-field, fieldset, [data-gives-up]',
  'kel-ng-ui-file-button-mobile, kel-ng-ui-file-upload-mobile, kel-ng-ui-file-uploader',
].join();

/**
 * Call this when something changes while the user clicks: a look-up field loses a text that matched
 * nothing, or the calendar goes on to a new month. They must see that first, so this swallows the
 * click, which might submit the form or select another day.
 */
export function swallowClick(): void {
  const acts = ['click', 'pointerdown', 'keydown'].map((name) =>
    fromEvent<UIEvent>(window, name, { capture: true }),
  );
  merge(...acts)
    .pipe(take(1))
    .subscribe((event) => {
      // A click whose `detail` is 0 comes from a script or a screen reader, so it isn't that click.
      if (event.type !== 'click' || !event.detail) return;
      if (event.target instanceof Element && event.target.closest(HARMLESS)) return;
      swallow(event);
    });
}

/**
 * Makes a text box lose the focus before a clicked button acts, since only then does the typed text
 * become the field's value. On some phones a tap on a button leaves the focus in the box.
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
      // A click on the field's own button, such as a date's calendar, doesn't leave the field.
      const isOwn = box.closest('mat-form-field')?.contains(button);
      if (button && !isOwn) (box as HTMLElement).blur();
    });
  }
}

export function swallow(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
