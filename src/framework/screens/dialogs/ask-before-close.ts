import type { ComponentType } from '@angular/cdk/portal';
import type { MatDialogRef } from '@angular/material/dialog';
import type { Dialogs } from '@core/inject-dialog';
import { AppConfirmationDialog } from './confirmation-dialog';
import type { ConfirmDialogData, DialogResult } from './dialog-data';

export const QUESTION_ID = 'confirmClose';

interface ClosingForm {
  form(): { dirty: boolean };
  submitting(): boolean;
  /** Cancels a save whose request hasn't been sent yet. */
  giveUp?(): void;
}

/**
 * Closes the dialog without a result. If there are unsaved changes, the user must confirm first.
 * While a save waits for its reply, the dialog stays open, since its opener needs the result.
 * `texts` gives the labels `confirmTitle` and `confirmMessage`.
 */
export function askBeforeClose(
  hosted: ClosingForm | undefined,
  dialogRef: MatDialogRef<unknown> | undefined,
  texts: { getLabel(key: string): string | false },
  dialog: Dialogs,
  question: ComponentType<unknown> = AppConfirmationDialog,
): void {
  hosted?.giveUp?.();
  if (!dialogRef || hosted?.submitting()) return;
  if (!hosted?.form().dirty) return dialogRef.close();
  if (dialog.isOpen(QUESTION_ID)) return;

  const data: ConfirmDialogData = {
    title: texts.getLabel('confirmTitle'),
    message: texts.getLabel('confirmMessage'),
  };
  dialog
    .open<unknown, DialogResult>(question, { id: QUESTION_ID, role: 'alertdialog', data })
    .afterClosed()
    .subscribe((answer) => answer?.status === 1 && dialogRef.close());
}
