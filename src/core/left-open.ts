import { DOCUMENT, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, interval, merge } from 'rxjs';
import { returnsLate } from './returns-late';
import { returnsToPage } from './returns-to-page';

const MINUTE_MS = 60_000;

const today = () => new Date().toDateString();

/**
 * Runs `readAgain` when the screen's data may be out of date: on a new day, when the user returns
 * to the tab or app, and when they go on after some idle minutes. Call it in an injection context.
 */
export function whenLeftOpen(readAgain: () => void): void {
  let readOn = today();
  const page = inject(DOCUMENT);
  // Don't read on a hidden page: if the session has ended, that would close the screen. When the
  // user returns, the screen stays, and they sign in again over it.
  const checks = interval(MINUTE_MS).pipe(filter(() => !page.hidden && today() !== readOn));
  const late = returnsLate().pipe(filter(({ type }) => type !== 'visibilitychange'));
  merge(checks, returnsToPage(), late)
    .pipe(takeUntilDestroyed())
    .subscribe(() => {
      readOn = today();
      readAgain();
    });
}

/** Runs `work` when a new day has begun, at the latest when the user returns to the tab or app. */
export function whenNewDay(work: () => void): void {
  let day = today();
  whenLeftOpen(() => {
    if (day === today()) return;
    day = today();
    work();
  });
}
