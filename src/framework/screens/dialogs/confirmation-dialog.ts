import { Component, inject } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { ownTexts } from '@core/config/own-texts';
import type { ConfirmDialogData, DialogResult } from './dialog-data';
import { DialogFrame } from './dialog-frame';

/** Asks to confirm one action, and closes with a `DialogResult`. */
@Component({
  selector: 'app-confirmation-dialog',
  imports: [DialogFrame],
  template: `
    <dialog-frame
      kind="question"
      [heading]="data.title"
      [cancelLabel]="texts().cancel"
      [confirmLabel]="texts().confirm"
      [tabSkipsCancel]="true"
      (cancelled)="dialogRef.close({ status: -1 })"
      (confirmed)="dialogRef.close({ status: 1 })"
    >
      {{ data.message || '' }}
    </dialog-frame>
  `,
})
export class AppConfirmationDialog {
  protected readonly data = inject<ConfirmDialogData>(MAT_DIALOG_DATA);
  protected readonly dialogRef = inject<MatDialogRef<unknown, DialogResult>>(MatDialogRef);
  protected readonly texts = ownTexts({
    pt: { cancel: 'CANCELAR', confirm: 'CONFIRMAR' },
    en: { cancel: 'CANCEL', confirm: 'CONFIRM' },
  });
}
