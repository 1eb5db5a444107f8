import { DOCUMENT, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, filter, fromEvent, merge } from 'rxjs';
import { returnsToPage } from './returns-to-page';

const LONG_MS = 5 * 60_000;
const SIGNS = ['focus', 'pointermove', 'pointerdown', 'wheel', 'keydown'];

/**
 * Emits when the user returns after some minutes, even to a page that stayed in view. The data on
 * the screen may have changed since, on another device or by somebody else. Call it in an injection
 * context.
 */
export function returnsLate() {
  const window = inject(DOCUMENT).defaultView!;
  const signs = SIGNS.map((type) => fromEvent(window, type, { capture: true, passive: true }));
  const all = merge(returnsToPage(), ...signs);
  return defer(() => {
    let seenAt = Date.now();
    return all.pipe(
      filter(() => {
        const isLate = Date.now() - seenAt > LONG_MS;
        seenAt = Date.now();
        return isLate;
      }),
    );
  }).pipe(takeUntilDestroyed());
}
