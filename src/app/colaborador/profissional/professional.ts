import { Component } from '@angular/core';
import { KelNgUiTabs } from '@framework/fields/tabs/tabs';
import { LoadState } from '@framework/screens/load-state';
import { EmployeeTab } from '../bases/employee-tab';
import { EmployeeTabsBase } from '../bases/employee-tabs-base';
import { RECORD_PROCESS } from '../bases/record-process';
import { ClassificacoesInternas, ClassificacoesOficiaisView } from './classificacoes';
import { Equipas } from './equipas';
import { FuncoesInternas } from './funcoes-internas';

@Component({
  selector: 'app-professional',
  imports: [
    ClassificacoesInternas,
    ClassificacoesOficiaisView,
    EmployeeTab,
    Equipas,
    FuncoesInternas,
    LoadState,
    KelNgUiTabs,
  ],
  template: `
    <ng-template tab="funcoesInternas" key="tab4"><app-funcoes-internas /></ng-template>
    <ng-template tab="classificacoesInternas" key="tab1"
      ><app-classificacoes-internas
    /></ng-template>
    <ng-template tab="classificacoesOficiais" key="tab2"
      ><classificacoes-oficiais-view
    /></ng-template>
    <ng-template tab="equipas" key="tab3"><equipas /></ng-template>

    @if (loaded()) {
      <kel-ng-ui-tabs [tabs]="tabs()" [(selectedIndex)]="selectedIndex" />
    } @else {
      <load-state [page]="this" />
    }
  `,
})
export class Professional extends EmployeeTabsBase {
  constructor() {
    super();
    this.viewName.set('FenwaColaborador_profissional');
    this.colabService.setWfProc(RECORD_PROCESS);
  }
}
