import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatDialog } from '@angular/material/dialog';
import { asyncScheduler, filter, observeOn, switchMap, take } from 'rxjs';
import { Writes } from '@core/http/writes';

/**
 * Reads again whenever the server may have stored something that the area shows, also where its
 * answer was lost. A screen behind a dialog waits until that is closed: it has opened it, and hears
 * from it. Call it in an injection context.
 */
export function whenStored(read: () => void): void {
  const dialogs = inject(MatDialog);
  const writes = inject(Writes);
  const own = writes.openArea();
  writes.stored
    .pipe(
      filter((area) => area === own),
      // A form that was saved has closed by then.
      observeOn(asyncScheduler),
      switchMap(() => dialogs.afterAllClosed.pipe(take(1))),
      takeUntilDestroyed(),
    )
    .subscribe(read);
}
