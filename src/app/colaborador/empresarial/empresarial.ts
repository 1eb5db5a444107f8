import { Component } from '@angular/core';
import { KelNgUiTabs } from '@framework/fields/tabs/tabs';
import { LoadState } from '@framework/screens/load-state';
import { EmployeeTab } from '../bases/employee-tab';
import { EmployeeTabsBase } from '../bases/employee-tabs-base';
import { RECORD_PROCESS } from '../bases/record-process';
import { CentroCusto } from './centro-custo';
import { Colocacao } from './colocacao';
import { GeraisView } from './gerais-view';
import { Vinculo } from './vinculo';

@Component({
  selector: 'empresarial',
  imports: [CentroCusto, Colocacao, EmployeeTab, GeraisView, LoadState, KelNgUiTabs, Vinculo],
  template: `
    <ng-template tab="gerais" key="tab1"><gerais-view /></ng-template>
    <ng-template tab="centroCusto" key="tab2"><centro-custo /></ng-template>
    <ng-template tab="colocacao" key="tab3"><colocacao /></ng-template>
    <ng-template tab="vinculo" key="tab4"><vinculo /></ng-template>

    @if (loaded()) {
      <kel-ng-ui-tabs [tabs]="tabs()" [(selectedIndex)]="selectedIndex" />
    } @else {
      <load-state [page]="this" />
    }
  `,
})
export class Empresarial extends EmployeeTabsBase {
  constructor() {
    super();
    this.viewName.set('FenwaColaborador_empresarial');
    this.colabService.setWfProc(RECORD_PROCESS);
  }
}
