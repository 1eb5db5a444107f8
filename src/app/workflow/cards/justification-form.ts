import { Component } from '@angular/core';
import type { ApiResponse } from '@core/http/api-response';
import { RecordField } from '@framework/records/record-field';
import { RecordScreen } from '@framework/records/record-screen';
import { FormBase } from '@framework/screens/bases/form-base';
import type { ExtraWorkJustification } from './extra-work-justification';

@Component({
  selector: 'app-ew-fundamentacao-form',
  imports: [RecordField, RecordScreen],
  template: `
    @if (loaded()) {
      <div [recordScreen]="this">
        <div class="kel-pair">
          <record-field key="dataFundamentacao" type="date" />
          <record-field
            key="tpPlaneamento"
            type="select"
            domain="PAY_TG_OT_XW_TIPO_PLAN"
            [forceFirst]="false"
          />
        </div>
        <record-field key="fundamentacao" type="textarea" />
      </div>
    }
  `,
})
export class JustificationForm extends FormBase<ExtraWorkJustification> {
  constructor() {
    super();
    this.viewName.set('FenwaFluxo_EW_Fund_Form');
  }

  /** Closes without returning the saved model: the card reads its record again. */
  override onSubmitSuccess(reply: ApiResponse): void {
    this.form().markAsPristine();
    this.httpService.handleSuccessMessage(reply.message);
    this.dialogRef()?.close({ status: 1 });
  }
}
