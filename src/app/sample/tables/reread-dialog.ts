import { Component, inject } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import type { DatatableListBase } from '@framework/grid/lists/datatable-list-base';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';

/**
 * An example of a dialog that changes data. It closes with a result only if the user confirms: the
 * list then reads its rows again.
 */
@Component({
  selector: 'sample-reread-dialog',
  imports: [DialogFrame],
  template: `
    <dialog-frame
      kind="question"
      [heading]="list.getLabel('reread')"
      [cancelLabel]="list.getLabel('cancelBtn')"
      [confirmLabel]="list.getLabel('confirmBtn')"
      (cancelled)="dialogRef.close()"
      (confirmed)="dialogRef.close(true)"
    >
      {{ list.getLabel('rereadQuestion') }}
    </dialog-frame>
  `,
})
export class RereadDialog {
  protected readonly list = inject<DatatableListBase>(MAT_DIALOG_DATA);
  protected readonly dialogRef = inject(MatDialogRef);
}
