import { Component, inject } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TourStep } from '@core/tour/tour-step';
import { ViewField } from '@framework/fields/view-field/view-field';
import { ViewBase } from '@framework/screens/bases/view-base';
import type { ViewConfig } from '@framework/view-config/view-config';
import type { DatatableRow } from '../rules/grid-config';

/** One error report, with the labels of the list's view. */
@Component({
  selector: 'kel-ng-ui-errors-dialog',
  imports: [MatButton, MatDialogModule, TourStep, ViewField],
  templateUrl: './error-dialog.html',
  styleUrl: './error-dialog.scss',
})
export class ErrorDialog extends ViewBase {
  protected readonly data = inject<DatatableRow & { viewConfig: ViewConfig }>(MAT_DIALOG_DATA);
  protected readonly dialogRef = inject(MatDialogRef);
  protected readonly places = ['origin', 'location'];
  protected readonly facts = [
    'id',
    'created_date',
    'login_id',
    'locale',
    'type',
    'app',
    'schema',
    'source',
    'user_agent',
  ];

  constructor() {
    super();
    this.viewConfig.set(this.data.viewConfig);
  }
}
