import { Component } from '@angular/core';
import { KelNgUiTabs } from '@framework/fields/tabs/tabs';
import { LoadState } from '@framework/screens/load-state';
import { Agregados } from '../agregados/agregados';
import { EmployeeTab } from '../bases/employee-tab';
import { EmployeeTabsBase } from '../bases/employee-tabs-base';
import { EnderecosMobile } from '../enderecos/enderecos-mobile';
import { EstabelecimentoEnsino } from '../estabelecimentos/estabelecimento-ensino';
import { IdentificacaoMobile } from '../identificacao/identificacao-mobile';

@Component({
  selector: 'pessoal-mobile',
  imports: [
    Agregados,
    EmployeeTab,
    EnderecosMobile,
    EstabelecimentoEnsino,
    IdentificacaoMobile,
    LoadState,
    KelNgUiTabs,
  ],
  templateUrl: './pessoal-mobile.html',
})
export class PessoalMobile extends EmployeeTabsBase {
  constructor() {
    super();
    this.viewName.set('FenwaColaborador_pessoal');
  }
}
