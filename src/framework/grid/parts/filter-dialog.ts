import { Component, inject } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import type { ErrorStateMatcher } from '@angular/material/core';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { MatInputModule } from '@angular/material/input';
import { TourStep } from '@core/tour/tour-step';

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
}

/** Names a filter set, or confirms saving or removing one. It closes with the name, or with 1. */
@Component({
  selector: 'kel-filter-dialog',
  imports: [MatButton, MatDialogModule, MatInputModule, ReactiveFormsModule, TourStep],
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
      // Blanks alone would make a set that cannot be told in the list.
      validators: this.data.required ? [Validators.required, Validators.pattern(/\S/)] : [],
    }),
  });
  protected readonly atOnce: ErrorStateMatcher = { isErrorState: () => this.form.invalid };

  protected confirm(): void {
    if (this.form.invalid) return;
    this.dialogRef.close(this.data.inputLabel ? this.form.controls.name.value : 1);
  }
}
