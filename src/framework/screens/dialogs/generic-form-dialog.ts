import { NgTemplateOutlet } from '@angular/common';
import { Component } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatDialogModule } from '@angular/material/dialog';
import { TourStep } from '@core/tour/tour-step';
import type { FormBase } from '../bases/form-base';
import { FormHostDialog } from './form-host-dialog';

type HostedForm = Pick<FormBase, 'isVisible' | 'labelText' | 'isFormValid' | 'submit'>;

/** Hosts a `FormBase`, whose `formChange` the template binds to `dialog.onFormChanges`. */
@Component({
  selector: 'kel-generic-form-dialog',
  imports: [MatButton, MatDialogModule, NgTemplateOutlet, TourStep],
  templateUrl: './generic-form-dialog.html',
  styleUrl: './dialog.scss',
})
export class GenericFormDialogComponent extends FormHostDialog<HostedForm> {}
