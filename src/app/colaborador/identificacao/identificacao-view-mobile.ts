import { Component, signal } from '@angular/core';
import { RecordDocuments } from '@framework/records/record-documents';
import { RecordHeading } from '@framework/records/record-heading';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ContentViewBase } from '@framework/screens/bases/content-view-base';
import type { IdentificationRecord } from './identification-record';

@Component({
  selector: 'identificacao-view-mobile',
  imports: [RecordDocuments, RecordHeading, RecordScreen, RecordValue],
  templateUrl: './identificacao-view-mobile.html',
  styles: `
    img {
      display: block;
      margin-bottom: var(--kel-space-4);
      border-radius: 50%;
      object-fit: cover;
    }
  `,
})
export class IdentificacaoViewMobile extends ContentViewBase<IdentificationRecord> {
  protected readonly photoFailed = signal(false);
}
