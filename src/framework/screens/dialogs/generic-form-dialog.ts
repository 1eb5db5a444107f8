import { NgTemplateOutlet } from '@angular/common';
import { Component } from '@angular/core';
import type { FormBase } from '../bases/form-base';
import { FormHostDialog } from './form-host-dialog';
import { DialogFrame } from './dialog-frame';

type HostedForm = Pick<
  FormBase,
  | ('isVisible' | 'getLabel' | 'isFormValid' | 'submit')
  | ('submitting' | 'isPreparing' | 'heldBack')
>;

/**
 * Shows a `FormBase` in a dialog. The template must bind its `formChange` to
 * `dialog.onFormChanges`.
 */
@Component({
  selector: 'kel-generic-form-dialog',
  imports: [DialogFrame, NgTemplateOutlet],
  templateUrl: './generic-form-dialog.html',
  styleUrl: './dialog.scss',
})
export class GenericFormDialogComponent extends FormHostDialog<HostedForm> {}
