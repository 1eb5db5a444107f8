import { Component } from '@angular/core';
import { RecordDocuments } from '@framework/records/record-documents';
import { RecordHeading } from '@framework/records/record-heading';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ContentViewBase } from '@framework/screens/bases/content-view-base';
import type { PayrollRecord } from '../payroll-record';

@Component({
  selector: 'estatuto-fiscal-view-mobile',
  imports: [RecordDocuments, RecordHeading, RecordScreen, RecordValue],
  templateUrl: './estatuto-fiscal-view-mobile.html',
  styleUrl: './estatuto-fiscal.scss',
})
export class EstatutoFiscalViewMobile extends ContentViewBase<PayrollRecord> {}
