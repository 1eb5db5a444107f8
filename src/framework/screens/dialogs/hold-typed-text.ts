import { inject } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { MatDialogRef } from '@angular/material/dialog';
import { holdWhileUnsaved } from '@core/auth/session-hold';
import { UnsavedForms } from '@core/unsaved-forms';
import { injectCloseRequests } from './inject-close-requests';
import { LeaveQuestion } from './leave-question';

/**
 * For a dialog with a text field. Escape, a click outside the dialog and the browser's "back" then
 * ask before they discard the text, also if the text was prefilled after a failed attempt. Call it
 * in a constructor.
 */
export function holdTypedText(box: AbstractControl): void {
  const dialogRef = inject<MatDialogRef<unknown>>(MatDialogRef);
  const unsaved = inject(UnsavedForms);
  inject(LeaveQuestion);
  holdWhileUnsaved({ isUnsaved: () => !!box.value });
  const close = async () => {
    if (!box.value || (await unsaved.mayLeave())) dialogRef.close();
  };
  injectCloseRequests(() => void close())(dialogRef);
}
