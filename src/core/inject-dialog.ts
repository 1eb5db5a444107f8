import type { ComponentType } from '@angular/cdk/portal';
import { DOCUMENT, inject, Injectable, Injector } from '@angular/core';
import { MatDialog, type MatDialogConfig, type MatDialogRef } from '@angular/material/dialog';
import { GuardsCheckEnd, Router } from '@angular/router';

/** How far apart the two taps of a double tap may lie. */
const TAP_MS = 500;
const TAP_PX = 40;

export interface Dialogs {
  open<T, R = unknown>(component: ComponentType<T>, config?: MatDialogConfig): MatDialogRef<T, R>;
  isOpen(id: string): boolean;
  closeAll(): void;
}

/** The one way to open a dialog: with the caller's injector, so that it finds an area's own services. */
export function injectDialog(): Dialogs {
  const dialog = inject(MatDialog);
  const injector = inject(Injector);
  const presses = inject(OpeningPress);
  inject(BackButton);
  return {
    open: (component, config) => {
      presses.hasOpened();
      const opened = dialog.open(component, {
        injector,
        // Until a delayed focus came, keys would go to the page behind.
        delayFocusTrap: false,
        closeOnNavigation: false,
        ...config,
      });
      // To the rest of that press the page behind is as new as a dialog.
      opened.beforeClosed().subscribe(() => presses.hasOpened());
      return opened;
    },
    isOpen: (id) => !!dialog.getDialogById(id),
    closeAll: () => dialog.closeAll(),
  };
}

/**
 * Keeps the rest of a double click, a double tap or a held key away from the dialog that its first
 * press has opened, where it would dismiss or answer it, and from what a closed one has covered.
 */
@Injectable({ providedIn: 'root' })
export class OpeningPress {
  #last?: PointerEvent;
  #opened = false;

  constructor() {
    const page = inject(DOCUMENT);
    const first = { capture: true };
    page.addEventListener('click', (press) => this.#followClick(press as PointerEvent), first);
    page.addEventListener('keydown', (key) => this.#followKey(key), first);
  }

  hasOpened(): void {
    this.#opened = true;
  }

  #followClick(press: PointerEvent): void {
    // Keys and scripts click too.
    if (!press.detail) return;
    const isRest = repeats(press, this.#last);
    this.#last = press;
    if (!isRest) this.#opened = false;
    else if (this.#opened) swallow(press);
  }

  #followKey(key: KeyboardEvent): void {
    if (!key.repeat) this.#opened = false;
    else if (this.#opened && (key.key === 'Enter' || key.key === ' ')) swallow(key);
  }
}

/** Only a mouse counts its clicks on every device. */
function repeats(press: PointerEvent, last: PointerEvent | undefined): boolean {
  if (press.pointerType === 'mouse' || press.detail > 1) return press.detail > 1;
  if (!last || press.timeStamp - last.timeStamp > TAP_MS) return false;
  return Math.hypot(press.clientX - last.clientX, press.clientY - last.clientY) < TAP_PX;
}

function swallow(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** Closes the dialogs when the browser's "back" leaves the screen, and not while it may yet stay. */
@Injectable({ providedIn: 'root' })
class BackButton {
  constructor() {
    const dialog = inject(MatDialog);
    const router = inject(Router);
    router.events.subscribe((event) => {
      if (!(event instanceof GuardsCheckEnd) || !event.shouldActivate) return;
      const isBack = router.currentNavigation()?.trigger !== 'imperative';
      if (isBack && event.urlAfterRedirects !== router.url) dialog.closeAll();
    });
  }
}
