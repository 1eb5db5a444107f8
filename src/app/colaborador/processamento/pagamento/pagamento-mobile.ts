import { Component } from '@angular/core';
import { RecordTab } from '../../record-tab/record-tab';
import { PayrollTabBase } from '../payroll-tab-base';
import { PagamentoFormMobile } from './pagamento-form-mobile';
import { PagamentoViewMobile } from './pagamento-view-mobile';

@Component({
  selector: 'pagamento-mobile',
  imports: [PagamentoFormMobile, PagamentoViewMobile, RecordTab],
  templateUrl: './pagamento-mobile.html',
})
export class PagamentoMobile extends PayrollTabBase {
  override tabName = 'FenwaColaborador_pagamento';
  protected readonly choices = ['adc'];
}
