import { Component, inject, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import type { ErrorStateMatcher } from '@angular/material/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { MatInputModule } from '@angular/material/input';
import { holdSessionWhile } from '@core/auth/session-hold';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';

export interface FilterDialogData {
  title: string;
  message?: string;
  /** Without it the dialog has no field. */
  inputLabel?: string;
  required?: boolean;
  requiredMessage?: string;
  /** Without it there is no cancel button. */
  cancel?: string;
  confirm: string;
  name?: string;
  /** Called on confirmation. The dialog stays open if it resolves to false. */
  send?: (answer: string | 1) => Promise<boolean>;
}

/**
 * Asks for a new filter set's name, or for a confirmation to save or remove a set. The dialog's
 * result is the name, or 1 if it has no field.
 */
@Component({
  selector: 'kel-filter-dialog',
  imports: [DialogFrame, MatInputModule, ReactiveFormsModule],
  templateUrl: './filter-dialog.html',
  styles: `
    p {
      margin: 0;
      overflow-wrap: anywhere;
    }

    mat-form-field {
      display: flex;
    }
  `,
})
export class FilterDialog {
  protected readonly data = inject<FilterDialogData>(MAT_DIALOG_DATA);
  protected readonly dialogRef = inject<MatDialogRef<unknown, string | 1>>(MatDialogRef);
  protected readonly form = new FormGroup({
    name: new FormControl(this.data.name ?? '', {
      nonNullable: true,
      // A name of spaces alone would be invisible in the list.
      validators: this.data.required ? [Validators.required, Validators.pattern(/\S/)] : [],
    }),
  });
  protected readonly atOnce: ErrorStateMatcher = { isErrorState: () => this.form.invalid };

  protected readonly busy = signal(false);

  constructor() {
    holdSessionWhile(this.busy);
  }

  protected async confirm(): Promise<void> {
    if (this.busy() || this.form.invalid) return;
    const answer = this.data.inputLabel ? this.form.controls.name.value : 1;
    this.busy.set(true);
    const isDone = await (this.data.send?.(answer) ?? true);
    this.busy.set(false);
    if (isDone) this.dialogRef.close(answer);
  }
}
