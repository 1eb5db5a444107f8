import { DOCUMENT, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent, interval, merge } from 'rxjs';

const MINUTE_MS = 60_000;

/** Emits when the user comes back to the page, or to the app. Call it in an injection context. */
export function returnsToPage() {
  const page = inject(DOCUMENT);
  return fromEvent(page, 'visibilitychange').pipe(filter(() => !page.hidden));
}

const today = () => new Date().toDateString();

/**
 * Runs `readAgain` when what a screen shows may have aged unseen: on a new day, and when the user
 * comes back to the page or the app. Call it in an injection context.
 */
export function whenLeftOpen(readAgain: () => void): void {
  let readOn = today();
  const checks = interval(MINUTE_MS).pipe(filter(() => today() !== readOn));
  merge(checks, returnsToPage())
    .pipe(takeUntilDestroyed())
    .subscribe(() => {
      readOn = today();
      readAgain();
    });
}

/** Runs `work` once it is another day, at the latest when the user comes back to the page or the app. */
export function whenNewDay(work: () => void): void {
  let day = today();
  whenLeftOpen(() => {
    if (day === today()) return;
    day = today();
    work();
  });
}
