import { Component, inject } from '@angular/core';
import { accountOf, followAnswer } from '@framework/records/follow-answer';
import { RecordField } from '@framework/records/record-field';
import { RecordProof } from '@framework/records/record-proof';
import { RecordSaveState } from '@framework/records/record-save-state';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { fieldOf } from '@framework/values/field-of';
import { EmployeeRecordFormBase } from '../../bases/employee-record-form-base';
import type { PayrollRecord } from '../payroll-record';
import { PayrollRecordService } from '../payroll-record-service';

@Component({
  selector: 'pagamento-form-mobile',
  imports: [RecordField, RecordProof, RecordSaveState, RecordScreen, RecordValue],
  templateUrl: './pagamento-form-mobile.html',
  styleUrl: './pagamento.scss',
})
export class PagamentoFormMobile extends EmployeeRecordFormBase<PayrollRecord> {
  override service = inject(PayrollRecordService);
  readonly maxDate = new Date();

  override setInitialValueCheck(): void {
    const { iban, bic, dt_adc, nr_adc } = this.form().controls;
    const mayDebit = () => this.getDomainValue('adc');
    const account = () => accountOf(iban.value);
    const ownBic = this.currentValueOf('bic', (it) => accountOf(it.iban) === account());
    followAnswer(iban, account, bic, ownBic);
    for (const [key, part] of Object.entries({ dt_adc, nr_adc })) {
      const own = this.currentValueOf(
        key as 'dt_adc',
        ({ adc }) => fieldOf(adc, 'value') === mayDebit(),
      );
      followAnswer(this.form(), mayDebit, part, own);
    }
    super.setInitialValueCheck();
  }

  override manageDates(): void {
    this.makeDates('dt_adc');
  }
}
