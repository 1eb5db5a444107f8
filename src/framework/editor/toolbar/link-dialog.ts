import { Component, inject } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatCheckbox } from '@angular/material/checkbox';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { MatInputModule } from '@angular/material/input';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';
import type { FieldMap } from '@framework/view-config/view-config';

export interface LinkDialogData {
  viewConfig: FieldMap;
}

export type LinkForm = LinkDialog['urlForm'];

const requiredText = () =>
  new FormControl('', { nonNullable: true, validators: Validators.required });

/** Asks for a link's address and text. The result is the form, or undefined if cancelled. */
@Component({
  selector: 'link-dialog',
  imports: [DialogFrame, MatCheckbox, MatInputModule, ReactiveFormsModule],
  templateUrl: './link-dialog.html',
  styles: `
    form {
      display: grid;
      align-items: start;
      column-gap: var(--kel-space-4);

      @media (min-width: 600px) {
        grid-template-columns: minmax(0, 3fr) minmax(0, 2fr) auto;

        mat-checkbox {
          margin-top: var(--kel-space-2);
        }
      }
    }
  `,
})
export class LinkDialog {
  readonly viewConfig = inject<LinkDialogData>(MAT_DIALOG_DATA).viewConfig;
  readonly urlForm = new FormGroup({
    urlLink: requiredText(),
    urlText: requiredText(),
    urlNewTab: new FormControl(true, { nonNullable: true }),
  });

  protected readonly dialogRef = inject(MatDialogRef);

  protected label(key: string): string {
    return this.viewConfig[key]?.label ?? '';
  }

  protected confirm(): void {
    this.urlForm.markAllAsTouched();
    if (this.urlForm.valid) this.dialogRef.close(this.urlForm);
  }
}
