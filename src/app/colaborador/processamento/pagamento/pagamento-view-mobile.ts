import { Component } from '@angular/core';
import { RecordDocuments } from '@framework/records/record-documents';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ContentViewBase } from '@framework/screens/bases/content-view-base';
import type { PayrollRecord } from '../payroll-record';

@Component({
  selector: 'pagamento-view-mobile',
  imports: [RecordDocuments, RecordScreen, RecordValue],
  templateUrl: './pagamento-view-mobile.html',
  styleUrl: './pagamento.scss',
})
export class PagamentoViewMobile extends ContentViewBase<PayrollRecord> {}
