import { Component } from '@angular/core';
import { KelNgUiTabs } from '@framework/fields/tabs/tabs';
import { LoadState } from '@framework/screens/load-state';
import { EmployeeTab } from '../bases/employee-tab';
import { EmployeeTabsBase } from '../bases/employee-tabs-base';
import { DocumentosDeclaracoesMobile } from './declaracoes/documentos-declaracoes-mobile';
import { DocsInstMobile } from './docs-inst-mobile';
import { DocumentoAgregadosMobile } from './documento-agregados-mobile';
import { DocumentosPessoaisMobile } from './documentos-pessoais-mobile';

@Component({
  selector: 'documentos-mobile',
  imports: [
    DocsInstMobile,
    DocumentoAgregadosMobile,
    DocumentosDeclaracoesMobile,
    DocumentosPessoaisMobile,
    EmployeeTab,
    LoadState,
    KelNgUiTabs,
  ],
  templateUrl: './documentos-mobile.html',
})
export class DocumentosMobile extends EmployeeTabsBase {
  constructor() {
    super();
    this.viewName.set('FenwaColaborador_DocumentsGroup');
  }
}
