import { DOCUMENT, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent, interval, merge } from 'rxjs';

const MINUTE_MS = 60_000;

/** Emits when the user comes back to the page, or to the app. Call it in an injection context. */
export function returnsToPage() {
  const page = inject(DOCUMENT);
  return fromEvent(page, 'visibilitychange').pipe(filter(() => !page.hidden));
}

/**
 * Runs `readAgain` when what a screen shows may have aged unseen: on a new day, and when the user
 * comes back to the page or the app. Call it in an injection context.
 */
export function whenLeftOpen(readAgain: () => void): void {
  const today = () => new Date().toDateString();
  let readOn = today();
  const checks = interval(MINUTE_MS).pipe(filter(() => today() !== readOn));
  merge(checks, returnsToPage())
    .pipe(takeUntilDestroyed())
    .subscribe(() => {
      readOn = today();
      readAgain();
    });
}
