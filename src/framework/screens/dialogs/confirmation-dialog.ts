import { Component, inject } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { ownTexts } from '@core/config/own-texts';
import type { ConfirmDialogData } from './dialog-data';

/** Asks to confirm one action, and closes with a `DialogResult`. */
@Component({
  selector: 'app-confirmation-dialog',
  imports: [MatButton, MatDialogModule],
  template: `
    <h2 mat-dialog-title>{{ data.title || '' }}</h2>
    <mat-dialog-content>{{ data.message || '' }}</mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton tabindex="-1" [mat-dialog-close]="{ status: -1 }">
        {{ texts().cancel }}
      </button>
      <button matButton="filled" [mat-dialog-close]="{ status: 1 }">{{ texts().confirm }}</button>
    </mat-dialog-actions>
  `,
})
export class AppConfirmationDialog {
  protected readonly data = inject<ConfirmDialogData>(MAT_DIALOG_DATA);
  protected readonly texts = ownTexts({
    pt: { cancel: 'CANCELAR', confirm: 'CONFIRMAR' },
    en: { cancel: 'CANCEL', confirm: 'CONFIRM' },
  });
}
