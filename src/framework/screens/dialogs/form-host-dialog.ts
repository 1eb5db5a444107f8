import { inject, signal } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import type { GenericFormDialogData } from './dialog-data';
import { labelIfVisible } from './dialog-frame';

/** A dialog that draws a screen's template, and takes its title and buttons from the form in it. */
export abstract class FormHostDialog<F> {
  readonly data = inject<GenericFormDialogData>(MAT_DIALOG_DATA);
  readonly dialogRef = inject<MatDialogRef<unknown>>(MatDialogRef);
  /** A form registers again when it has been built anew, and its texts may then be others. */
  readonly form = signal<F | undefined>(undefined, { equal: () => false });

  protected readonly labelIfVisible = labelIfVisible;
  protected readonly context = {
    data: this.data,
    viewConfig: this.data.viewConfig,
    dialogRef: this.dialogRef,
    dialog: this,
  };

  onFormChanges(form: F): void {
    this.form.set(form);
  }
}
