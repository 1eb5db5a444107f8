import { Component, inject } from '@angular/core';
import { RecordDocuments } from '../../../framework/fields/record/record-documents';
import { RecordHeading } from '../../../framework/fields/record/record-heading';
import { RecordScreen } from '../../../framework/fields/record/record-screen';
import { RecordValue } from '../../../framework/fields/record/record-value';
import { ContentViewBase } from '../../../framework/views/bases/content-view-base';
import { GeoLookupService } from '../../../framework/views/geo/geo-lookup-service';
import type { PostalCode } from '../../../framework/views/geo/places';
import type { AddressesRecord } from './addresses-record';

@Component({
  selector: 'enderecos-view-mobile',
  imports: [RecordDocuments, RecordHeading, RecordScreen, RecordValue],
  templateUrl: './enderecos-view-mobile.html',
})
export class EnderecosViewMobile extends ContentViewBase<AddressesRecord> {
  readonly #geo = inject(GeoLookupService);

  protected postal(code: PostalCode | ''): string {
    return code && this.#geo.displayCodigosPostaisFn(code);
  }
}
