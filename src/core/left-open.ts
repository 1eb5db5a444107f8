import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, interval, merge } from 'rxjs';
import { returnsLate } from './returns-late';
import { returnsToPage } from './returns-to-page';

const MINUTE_MS = 60_000;

const today = () => new Date().toDateString();

/**
 * Runs `readAgain` when what a screen shows may have aged unseen: on a new day, and when the user
 * comes back to the page or the app. Call it in an injection context.
 */
export function whenLeftOpen(readAgain: () => void): void {
  let readOn = today();
  const checks = interval(MINUTE_MS).pipe(filter(() => today() !== readOn));
  const late = returnsLate().pipe(filter(({ type }) => type !== 'visibilitychange'));
  merge(checks, returnsToPage(), late)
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
