import { Component } from '@angular/core';
import { KelNgUiTabs } from '@framework/fields/tabs/tabs';
import { LoadState } from '@framework/screens/load-state';
import { EmployeeTab } from '../bases/employee-tab';
import { EmployeeTabsBase } from '../bases/employee-tabs-base';
import { AtributosDinamicos } from './atributos/atributos-dinamicos';
import { EntidadesRetencao } from './entidades/entidades-retencao';
import { EstatutoFiscalMobile } from './estatuto-fiscal/estatuto-fiscal-mobile';
import { PagamentoMobile } from './pagamento/pagamento-mobile';
import { RecibosMobile } from './recibos/recibos-mobile';
import { Remuneracoes } from './remuneracoes/remuneracoes';

@Component({
  selector: 'processamento-mobile',
  imports: [
    AtributosDinamicos,
    EmployeeTab,
    EntidadesRetencao,
    EstatutoFiscalMobile,
    LoadState,
    KelNgUiTabs,
    PagamentoMobile,
    RecibosMobile,
    Remuneracoes,
  ],
  templateUrl: './processamento-mobile.html',
})
export class ProcessamentoMobile extends EmployeeTabsBase {
  constructor() {
    super();
    this.viewName.set('FenwaColaborador_processamento');
  }
}
