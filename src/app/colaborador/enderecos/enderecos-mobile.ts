import { Component, inject } from '@angular/core';
import { operationOf } from '@framework/screens/bases/call-service';
import { EmployeeRecordTabBase } from '../bases/employee-record-tab-base';
import { RecordTab } from '../record-tab/record-tab';
import { AddressesRecord } from './addresses-record';
import { AddressesService } from './addresses-service';
import { EnderecosFormMobile } from './enderecos-form-mobile';
import { EnderecosViewMobile } from './enderecos-view-mobile';

@Component({
  selector: 'enderecos-mobile',
  imports: [EnderecosFormMobile, EnderecosViewMobile, RecordTab],
  templateUrl: './enderecos-mobile.html',
})
export class EnderecosMobile extends EmployeeRecordTabBase<AddressesRecord> {
  override service = inject(AddressesService);
  override prtFunc = operationOf(this.service, 'getEnderecoPrt');
  override getFunc = operationOf(this.service, 'getEndereco');
  override tabName = 'FenwaColaborador_enderecos';

  constructor() {
    super();
    this.oldContent.set(new AddressesRecord());
  }
}
