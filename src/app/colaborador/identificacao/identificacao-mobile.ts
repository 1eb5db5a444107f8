import { Component, inject } from '@angular/core';
import { operationOf } from '@framework/screens/bases/call-service';
import { EmployeeRecordTabBase } from '../bases/employee-record-tab-base';
import { RecordTab } from '../record-tab/record-tab';
import type { IdentificationRecord } from './identification-record';
import { IdentificationService } from './identification-service';
import { IdentificacaoFormMobile } from './identificacao-form-mobile';
import { IdentificacaoViewMobile } from './identificacao-view-mobile';

@Component({
  selector: 'identificacao-mobile',
  imports: [IdentificacaoFormMobile, IdentificacaoViewMobile, RecordTab],
  templateUrl: './identificacao-mobile.html',
})
export class IdentificacaoMobile extends EmployeeRecordTabBase<IdentificationRecord> {
  override service = inject(IdentificationService);
  override prtFunc = operationOf(this.service, 'getCadastroPrt');
  override getFunc = operationOf(this.service, 'getCadastro');
  override tabName = 'FenwaColaborador_identificacao';
}
