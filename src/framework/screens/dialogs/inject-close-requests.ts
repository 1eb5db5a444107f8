import { DestroyRef, inject } from '@angular/core';
import type { MatDialogRef } from '@angular/material/dialog';
import { filter, merge, type Subscription } from 'rxjs';

/**
 * Gives a function that stops a dialog from closing by itself: Escape and a click beside it run
 * `close` instead, while the caller lives. Only the topmost dialog or panel hears the key.
 */
export function injectCloseRequests(close: () => void): (dialogRef: MatDialogRef<unknown>) => void {
  let requests: Subscription | undefined;
  inject(DestroyRef).onDestroy(() => requests?.unsubscribe());

  return (dialogRef) => {
    dialogRef.disableClose = true;
    // A key held down would close the question and ask it again, over and over.
    const escapes = dialogRef.keydownEvents().pipe(filter((e) => e.key === 'Escape' && !e.repeat));
    requests?.unsubscribe();
    requests = merge(escapes, dialogRef.backdropClick()).subscribe(() => close());
  };
}
