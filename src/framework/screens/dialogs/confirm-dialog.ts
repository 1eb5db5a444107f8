import { Component, inject } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import type { ConfirmDialogData, DialogResult } from './dialog-data';
import { DialogFrame } from './dialog-frame';
import { injectQuestionTexts } from './question-texts';

/**
 * Asks the user to confirm one action. The button labels come from the general view, or are built
 * in if that hasn't been read.
 */
@Component({
  selector: 'kel-confirm-dialog',
  imports: [DialogFrame],
  templateUrl: './confirm-dialog.html',
  styleUrl: './dialog.scss',
})
export class ConfirmDialogComponent {
  protected readonly data = inject<ConfirmDialogData>(MAT_DIALOG_DATA);
  protected readonly dialogRef = inject<MatDialogRef<unknown, DialogResult>>(MatDialogRef);
  protected readonly textOf = injectQuestionTexts();

  close(): void {
    this.dialogRef.close({ status: -1 });
  }

  confirm(): void {
    this.dialogRef.close({ status: 1 });
  }
}
