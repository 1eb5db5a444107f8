import { Component, computed, inject } from '@angular/core';
import type { ApiResponse } from '@core/http/api-response';
import { KelNgUiField } from '@framework/fields/field/field';
import type { ConfigSelect, FieldConfig } from '@framework/fields/field/field-config';
import { operationOf } from '@framework/screens/bases/call-service';
import { FormBase } from '@framework/screens/bases/form-base';
import { PeriodFields } from '../period-fields';
import type { ExportKind, RgpdDownloadParams } from '../rgpd-records';
import { RgpdService } from '../rgpd-service';

/** Chooses the kind and the period of an export, in the administration screen's dialog. */
@Component({
  selector: 'kel-ng-ui-rgpd-download-form',
  imports: [KelNgUiField, PeriodFields],
  template: `
    @if (loaded()) {
      <kel-ng-ui-field
        id="exporType"
        [context]="this"
        [controller]="form().get('exporType')"
        [field]="kindField()"
      />
      <period-fields [screen]="this" />
    }
  `,
})
export class KelNgUiRgpdDownloadForm extends FormBase<RgpdDownloadParams> {
  protected readonly kindField = computed((): FieldConfig & ConfigSelect<ExportKind> => ({
    name: 'exporType',
    type: 'select',
    listOfValues: [
      { code: 'U', value: this.labelText('userType') },
      { code: 'Q', value: this.labelText('questionType') },
    ],
    showFunction: (kind: ExportKind) => kind.value,
    compareFunction: (one: ExportKind, other: ExportKind) => one?.code === other?.code,
  }));

  readonly #rgpd = inject(RgpdService);

  constructor() {
    super();
    this.viewName.set(`${this.viewService.getAppName()}UiRgpdDownloadForm`);
    this.service.set(this.#rgpd);
  }

  /** The user can submit the form unchanged, to export everything. */
  override needsChange(): boolean {
    return false;
  }

  override getFormValues(): void {
    super.getFormValues();
    const byUser = this.content().exporType?.code === 'U';
    this.submitFn.set(operationOf(this.#rgpd, byUser ? 'downloadByUser' : 'downloadByQuestion'));
  }

  /** Shows no message, since the screen that has opened the dialog does. */
  override onSubmitSuccess(reply: ApiResponse): void {
    this.form().markAsPristine();
    this.dialogRef()?.close(reply);
  }
}
