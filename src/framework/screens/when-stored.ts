import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatDialog } from '@angular/material/dialog';
import {
  asyncScheduler,
  distinctUntilChanged,
  filter,
  map,
  observeOn,
  switchMap,
  take,
} from 'rxjs';
import { Writes } from '@core/http/writes';

/** A screen's own reads of what a write may change. */
export interface StoredReads {
  /** Reads once no write is under way any more, and again if something was stored meanwhile. */
  latest<T>(read: () => Promise<T>): Promise<T>;
  /** Whether something may have been stored since the latest of these reads, or is about to be. */
  isOld(): boolean;
}

/**
 * Runs `readAgain` whenever the server may have stored something that the area shows, also where its
 * answer was lost, unless a later read is under way already. A screen behind a dialog waits until that
 * is closed: it has opened it, and hears from it. Call it in an injection context.
 */
export function whenStored(readAgain: () => void): StoredReads {
  const dialogs = inject(MatDialog);
  const writes = inject(Writes);
  const own = writes.openArea();
  /** The count of writes at the latest read. */
  let readAt: number | undefined;
  const isBehind = () => readAt !== writes.count;

  writes.stored
    .pipe(
      filter((area) => area === own),
      // A form that was saved has closed by then.
      observeOn(asyncScheduler),
      switchMap(() => dialogs.afterAllClosed.pipe(take(1))),
      // One read serves all writes before it.
      map(() => writes.count),
      distinctUntilChanged(),
      filter(isBehind),
      takeUntilDestroyed(),
    )
    .subscribe(() => readAgain());

  async function latest<T>(read: () => Promise<T>): Promise<T> {
    let at: number | undefined;
    const result = await writes.after(() => {
      at = readAt = writes.count;
      return read();
    });
    return at === writes.count ? result : latest(read);
  }
  return { latest, isOld: () => isBehind() || writes.isUnderWay() };
}
