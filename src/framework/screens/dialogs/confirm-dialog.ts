import { Component, inject } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { TourStep } from '@core/tour/tour-step';
import { ViewBase } from '../bases/view-base';
import type { ConfirmDialogData, DialogResult } from './dialog-data';

/** Asks to confirm one action, with the buttons of the general view. */
@Component({
  selector: 'kel-confirm-dialog',
  imports: [KelNgUiPreloader, MatButton, MatDialogModule, TourStep],
  templateUrl: './confirm-dialog.html',
  styleUrl: './dialog.scss',
})
export class ConfirmDialogComponent extends ViewBase {
  protected readonly data = inject<ConfirmDialogData>(MAT_DIALOG_DATA);
  protected readonly dialogRef = inject<MatDialogRef<unknown, DialogResult>>(MatDialogRef);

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
