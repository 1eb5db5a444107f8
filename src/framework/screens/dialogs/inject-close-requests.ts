import { DestroyRef, inject } from '@angular/core';
import type { MatDialogRef } from '@angular/material/dialog';
import { filter, merge, type Subscription } from 'rxjs';

/**
 * Returns a function that stops a dialog from closing by itself: Escape and a click outside the
 * dialog then run `close` instead, until the caller is destroyed. Only the topmost dialog or panel
 * gets the Escape key.
 */
export function injectCloseRequests(close: () => void): (dialogRef: MatDialogRef<unknown>) => void {
  let requests: Subscription | undefined;
  inject(DestroyRef).onDestroy(() => requests?.unsubscribe());

  return (dialogRef) => {
    dialogRef.disableClose = true;
    // Ignore repeats: holding Escape down would close the question and ask it again, over and over.
    const escapes = dialogRef.keydownEvents().pipe(filter((e) => e.key === 'Escape' && !e.repeat));
    requests?.unsubscribe();
    requests = merge(escapes, dialogRef.backdropClick()).subscribe(() => close());
  };
}
