import { Location } from '@angular/common';
import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';

/**
 * Numbers the history entry of an address that the user has typed. The router numbers all others,
 * and needs the numbers to undo a "back" when the user decides to stay in a changed form. It would
 * give a typed address the number of the previous entry. Call this in an injection context.
 */
export function numberTypedAddresses(): void {
  const location = inject(Location);
  const numberNow = () => (location.getState() as { ɵrouterPageId?: number } | null)?.ɵrouterPageId;
  let last = 0;
  inject(Router)
    .events.pipe(takeUntilDestroyed())
    .subscribe((event) => {
      if (event instanceof NavigationEnd) last = numberNow() ?? last;
      const isTyped =
        event instanceof NavigationStart &&
        event.navigationTrigger === 'popstate' &&
        numberNow() === undefined;
      if (isTyped) location.replaceState(location.path(), '', { ɵrouterPageId: last + 1 });
    });
}
