import { LiveAnnouncer } from '@angular/cdk/a11y';
import { afterEveryRender, DOCUMENT, inject } from '@angular/core';
import { Router } from '@angular/router';

/**
 * How long the focus may take to reach the main content, if the focused control closes with its
 * screen.
 */
const FOCUS_SETTLED_MS = 200;

/**
 * Makes screen readers announce a new screen's name when the screen has loaded. By themselves, they
 * do so only when the main content gets the focus. But after a click on the menu, the focus stays
 * in the menu.
 */
export function sayScreens(): void {
  const page = inject(DOCUMENT);
  const router = inject(Router);
  const announcer = inject(LiveAnnouncer);
  let said: unknown;
  afterEveryRender(() => {
    const visit = router.lastSuccessfulNavigation();
    const main = page.querySelector('main');
    if (visit === said || !main?.ariaLabel || main.querySelector('kel-ng-ui-preloader')) return;
    said = visit;
    const name = main.ariaLabel;
    // If `main` has the focus already, screen readers have only announced the previous name.
    const hadFocus = page.activeElement === main;
    setTimeout(() => {
      // Don't interrupt a user who is already working in the screen or in a dialog.
      const isInside = page.activeElement?.closest('main, mat-dialog-container');
      if (main.isConnected && (hadFocus || !isInside)) void announcer.announce(name);
    }, FOCUS_SETTLED_MS);
  });
}
