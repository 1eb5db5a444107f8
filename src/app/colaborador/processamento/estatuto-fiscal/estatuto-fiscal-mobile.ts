import { Component } from '@angular/core';
import { RecordTab } from '../../record-tab/record-tab';
import { PayrollTabBase } from '../payroll-tab-base';
import { EstatutoFiscalFormMobile } from './estatuto-fiscal-form-mobile';
import { EstatutoFiscalViewMobile } from './estatuto-fiscal-view-mobile';

@Component({
  selector: 'estatuto-fiscal-mobile',
  imports: [EstatutoFiscalFormMobile, EstatutoFiscalViewMobile, RecordTab],
  templateUrl: './estatuto-fiscal-mobile.html',
})
export class EstatutoFiscalMobile extends PayrollTabBase {
  override tabName = 'FenwaColaborador_estatutoFiscal';
  protected readonly choices = ['estadoFiscal', 'estatutoDeficiente', 'nrTitularesIrs'];
}
