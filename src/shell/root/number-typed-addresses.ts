import { Location } from '@angular/common';
import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';

/**
 * The router numbers the entries of the browser's history, and by that takes back a "back" from a
 * form that is not left after all. But an entry that came with a typed address has no number, and
 * would get that of the entry before it. Call this in an injection context.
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
