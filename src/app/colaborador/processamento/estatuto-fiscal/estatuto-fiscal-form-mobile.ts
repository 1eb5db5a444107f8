import { Component, inject } from '@angular/core';
import { RecordField } from '@framework/records/record-field';
import { RecordHeading } from '@framework/records/record-heading';
import { RecordProof } from '@framework/records/record-proof';
import { RecordSaveState } from '@framework/records/record-save-state';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { EmployeeRecordFormBase } from '../../bases/employee-record-form-base';
import type { PayrollRecord } from '../payroll-record';
import { PayrollRecordService } from '../payroll-record-service';

@Component({
  selector: 'estatuto-fiscal-form-mobile',
  imports: [RecordField, RecordHeading, RecordProof, RecordSaveState, RecordScreen, RecordValue],
  templateUrl: './estatuto-fiscal-form-mobile.html',
  styleUrl: './estatuto-fiscal.scss',
})
export class EstatutoFiscalFormMobile extends EmployeeRecordFormBase<PayrollRecord> {
  override service = inject(PayrollRecordService);
}
