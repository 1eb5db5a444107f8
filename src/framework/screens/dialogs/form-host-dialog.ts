import { inject, signal } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import type { GenericFormDialogData } from './dialog-data';
import { labelIfVisible } from './dialog-frame';

/** A dialog that renders a screen's template. The form in it provides the title and the buttons. */
export abstract class FormHostDialog<F> {
  readonly data = inject<GenericFormDialogData>(MAT_DIALOG_DATA);
  readonly dialogRef = inject<MatDialogRef<unknown>>(MatDialogRef);
  /**
   * The same form is set again after it was rebuilt. Its labels may then be different, so each
   * `set` must update the dialog.
   */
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
