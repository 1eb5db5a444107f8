import { DOCUMENT, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent, merge } from 'rxjs';

const LONG_MS = 5 * 60_000;

/**
 * Emits when the user comes back after some minutes, also from a window beside this one. They may have
 * changed on another device what shows here, or somebody else may have decided on it. Call it in an
 * injection context.
 */
export function returnsLate() {
  const page = inject(DOCUMENT);
  const focus = ['focus', 'blur'].map((type) => fromEvent(page.defaultView!, type));
  let leftAt = Infinity;
  return merge(fromEvent(page, 'visibilitychange'), ...focus).pipe(
    filter(({ type }) => {
      const isHere = !page.hidden && type !== 'blur';
      const isLate = isHere && Date.now() - leftAt > LONG_MS;
      // A window that is only uncovered shows, while the user works in the one beside it.
      if (isHere) leftAt = page.hasFocus() ? Infinity : Date.now();
      else leftAt = Math.min(leftAt, Date.now());
      return isLate;
    }),
    takeUntilDestroyed(),
  );
}
