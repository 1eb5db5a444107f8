import { NgTemplateOutlet } from '@angular/common';
import { Component, type TemplateRef } from '@angular/core';
import { injectDialog } from '@core/inject-dialog';
import type { EditFormBase } from '../bases/edit-form-base';
import { askBeforeClose } from './ask-before-close';
import { FormHostDialog } from './form-host-dialog';
import { DialogFrame } from './dialog-frame';

type Asked =
  | ('form' | 'isVisible' | 'getLabel' | 'temAlteracoes' | 'update')
  | ('submitting' | 'isPreparing' | 'giveUp' | 'heldBack');

interface HostedForm extends Pick<EditFormBase, Asked> {
  /** The steps of a stepper form, of which this dialog shows the first. */
  forms?(): readonly { template?: TemplateRef<unknown> }[];
}

/**
 * Shows an `EditFormBase` in a dialog. `data.template` must pass the form to
 * `dialog.onFormChanges`, or to its alias `onFormChange`.
 */
@Component({
  selector: 'app-edit-form-dialog',
  imports: [DialogFrame, NgTemplateOutlet],
  templateUrl: './edit-form-dialog.html',
  styleUrl: './dialog.scss',
})
export class EditFormDialogComponent extends FormHostDialog<HostedForm> {
  readonly #dialog = injectDialog();

  onFormChange(form: HostedForm): void {
    this.onFormChanges(form);
  }

  close(): void {
    const hosted = this.form();
    if (hosted) askBeforeClose(hosted, this.dialogRef, hosted, this.#dialog);
    else this.dialogRef.close();
  }
}
