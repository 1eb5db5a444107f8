import { Component, inject } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';

export interface ActivityErrorData {
  title: string;
  message: string;
  closeLabel: string;
}

@Component({
  selector: 'activity-error-dialog',
  imports: [DialogFrame],
  template: `
    <dialog-frame
      kind="question"
      [heading]="data.title"
      [cancelLabel]="data.closeLabel"
      (cancelled)="dialogRef.close()"
    >
      <p>{{ data.message }}</p>
    </dialog-frame>
  `,
  styles: 'p { margin: 0; white-space: pre-line; overflow-wrap: anywhere }',
})
export class ActivityErrorDialog {
  protected readonly data = inject<ActivityErrorData>(MAT_DIALOG_DATA);
  protected readonly dialogRef = inject(MatDialogRef);
}
