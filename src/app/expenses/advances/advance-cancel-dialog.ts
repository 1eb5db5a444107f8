import { Component, inject } from '@angular/core';
import { FormControl } from '@angular/forms';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { TextBox } from '@framework/fields/text/text-box';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';
import { holdTypedText } from '@framework/screens/dialogs/hold-typed-text';
import { asText } from '@framework/values/texts';
import type { ViewConfig } from '@framework/view-config/view-config';
import type { SubmissionResult } from '@shell/workflow/submission/submission-dialog';
import type { AdvancementRecord } from './advancement';

interface AdvanceCancelData {
  viewConfig?: ViewConfig;
  advance: AdvancementRecord;
  /** Prefills the reason, e.g. after a failed attempt. */
  observacoes?: string;
}

/** Asks whether to withdraw a request for an advance, and why. The caller sends the withdrawal. */
@Component({
  selector: 'advanceCancelDialog',
  imports: [DialogFrame, TextBox],
  template: `
    <dialog-frame
      [heading]="heading"
      [cancelLabel]="label('cancelKeepBtn')"
      [confirmLabel]="label('cancelConfirmBtn')"
      (cancelled)="dialogRef.close({ status: -1, observacoes: '' })"
      (confirmed)="dialogRef.close({ status: 1, observacoes: reason.value })"
    >
      <kel-text-box
        id="cancelReason"
        type="textarea"
        [controller]="reason"
        [label]="label('cancelReason')"
      />
    </dialog-frame>
  `,
})
export class AdvanceCancelDialog {
  readonly #data = inject<AdvanceCancelData>(MAT_DIALOG_DATA);
  protected readonly dialogRef = inject<MatDialogRef<unknown, SubmissionResult>>(MatDialogRef);
  protected readonly reason = new FormControl(this.#data.observacoes ?? '', { nonNullable: true });
  protected readonly heading = `${this.label('cancelTitle')} ${asText(this.#data.advance.REFERENCE)}`;

  constructor() {
    holdTypedText(this.reason);
  }

  protected label(key: string): string {
    return this.#data.viewConfig?.view[key]?.label ?? '';
  }
}
