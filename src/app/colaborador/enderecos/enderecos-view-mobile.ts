import { Component, inject } from '@angular/core';
import { RecordDocuments } from '@framework/records/record-documents';
import { RecordHeading } from '@framework/records/record-heading';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ContentViewBase } from '@framework/screens/bases/content-view-base';
import { GeoLookupService } from '@framework/lookups/geo/geo-lookup-service';
import type { PostalCode } from '@framework/lookups/geo/places';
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
