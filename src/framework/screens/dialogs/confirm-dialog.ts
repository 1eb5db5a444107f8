import { Component, inject } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { ViewBase } from '../bases/view-base';
import type { ConfirmDialogData, DialogResult } from './dialog-data';
import { DialogFrame, labelIfVisible } from './dialog-frame';

/** Asks to confirm one action, with the buttons of the general view. */
@Component({
  selector: 'kel-confirm-dialog',
  imports: [DialogFrame],
  templateUrl: './confirm-dialog.html',
  styleUrl: './dialog.scss',
})
export class ConfirmDialogComponent extends ViewBase {
  protected readonly data = inject<ConfirmDialogData>(MAT_DIALOG_DATA);
  protected readonly dialogRef = inject<MatDialogRef<unknown, DialogResult>>(MatDialogRef);
  protected readonly labelIfVisible = labelIfVisible;

  constructor() {
    super();
    this.viewName.set(this.viewService.getAppName());
  }

  close(): void {
    this.dialogRef.close({ status: -1 });
  }

  confirm(): void {
    this.dialogRef.close({ status: 1 });
  }
}
