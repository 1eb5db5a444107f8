import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatDialog } from '@angular/material/dialog';
import {
  distinctUntilChanged,
  filter,
  firstValueFrom,
  map,
  merge,
  skip,
  startWith,
  switchMap,
} from 'rxjs';
import type { Observable } from 'rxjs';
import { ChangedElsewhere } from '@core/changed-elsewhere';
import { Writes } from '@core/http/writes';
import { nextTurn } from '@core/next-turn';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { sameEmployee } from '@framework/values/employee-number';

/** A screen's own reads of what a write may change. */
export interface StoredReads {
  /** Reads once no write is under way any more, and again if something was stored meanwhile. */
  latest<T>(read: () => Promise<T>): Promise<T>;
  /** Whether something may have been stored since the latest of these reads, or is about to be. */
  isOld(): boolean;
}

function storedHere() {
  const writes = inject(Writes);
  const own = writes.openArea();
  return writes.stored.pipe(filter((area) => area === own));
}

function otherEmployees() {
  const colleagues = inject(KelColaboradorService);
  const shown = () => colleagues.getSelectedOrOwn();
  return colleagues
    .getSelectedColaborador()
    .pipe(map(shown), startWith(shown()), distinctUntilChanged(sameEmployee), skip(1));
}

/**
 * Runs `readAgain` whenever the server may have stored something that the area shows, also where its
 * answer was lost, unless a later read is under way already. It never comes between a press and its
 * end: it waits until no dialog is open, and nothing that one was answered with is still being written.
 * Only a user who looks behind a dialog sees it read at once. Call it in an injection context.
 *
 * A screen that shows its own writes by itself names other `signs` that something was stored.
 */
export function whenStored(readAgain: () => void, signs?: Observable<unknown>): StoredReads {
  const dialogs = inject(MatDialog);
  const writes = inject(Writes);
  const here = storedHere();
  // What a write has changed would else be taken, at a return, for a change elsewhere. A colleague who was
  // looked at before shows no more.
  merge(here, writes.checked, otherEmployees())
    .pipe(takeUntilDestroyed())
    .subscribe(inject(ChangedElsewhere).follow());
  /** The count of writes at the latest read. */
  let readAt: number | undefined;
  const isBehind = () => readAt !== writes.count;

  async function untilIdle(): Promise<void> {
    do {
      await writes.after(() => firstValueFrom(dialogs.afterAllClosed));
      // By the next turn a dialog's answer has sent its request, and a saved form has closed.
      await new Promise<void>(nextTurn);
    } while (dialogs.openDialogs.length || writes.isUnderWay());
  }

  const stored = (signs ?? here).pipe(
    switchMap(untilIdle),
    // One read serves all writes before it.
    map(() => writes.count),
    distinctUntilChanged(),
    filter(isBehind),
  );
  merge(stored, writes.checked)
    .pipe(takeUntilDestroyed())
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
