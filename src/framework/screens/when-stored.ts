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

/** For reading data that a write may change. */
export interface StoredReads {
  /** Reads as soon as no write is running, and again if something was stored meanwhile. */
  latest<T>(read: () => Promise<T>): Promise<T>;
  /**
   * Whether the result of `latest` may be outdated: something was stored since, or is being stored.
   */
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
 * Runs `readAgain` after each write in the open area (such as "Despesas"), unless the server has
 * refused it or a later read has already begun. So that nothing changes while the user is busy, it
 * waits until no dialog is open and no write is running. Only the "Check" button of `look-behind`
 * makes it read at once. Call it in an injection context.
 *
 * With `signs`, it reads each time `signs` emits, and not after each write. That's for a screen
 * that updates itself after its own writes.
 */
export function whenStored(readAgain: () => void, signs?: Observable<unknown>): StoredReads {
  const dialogs = inject(MatDialog);
  const writes = inject(Writes);
  const here = storedHere();
  // `ChangedElsewhere` compares what was read with the server's data when the user returns. It must
  // forget earlier reads after a write: otherwise it would take the user's own change for somebody
  // else's. It must also forget them after a change of employee, since they no longer show.
  merge(here, writes.checked, otherEmployees())
    .pipe(takeUntilDestroyed())
    .subscribe(inject(ChangedElsewhere).follow());
  /** The count of writes at the latest read. */
  let readAt: number | undefined;
  const isBehind = () => readAt !== writes.count;

  async function untilIdle(): Promise<void> {
    do {
      await writes.after(() => firstValueFrom(dialogs.afterAllClosed));
      // By the next turn, a dialog that was just confirmed has sent its request, and a form that
      // was just saved has closed.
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
