import { LiveAnnouncer } from '@angular/cdk/a11y';
import { afterEveryRender, DOCUMENT, inject } from '@angular/core';
import { Router } from '@angular/router';

/** By then the main content has taken a focus that went with the screen before. */
const FOCUS_SETTLED_MS = 200;

/**
 * Has a screen reader say what a new screen is called, once it has loaded. After a press on the menu
 * the focus stays there; where the main content takes it, that says the name by itself.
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
    // It took the focus under the former name, and says nothing of the new one.
    const hadFocus = page.activeElement === main;
    setTimeout(() => {
      // Whoever is at work in the screen or a dialog by then is not interrupted.
      const isInside = page.activeElement?.closest('main, mat-dialog-container');
      if (main.isConnected && (hadFocus || !isInside)) void announcer.announce(name);
    }, FOCUS_SETTLED_MS);
  });
}
