import { Component, inject } from '@angular/core';
import { operationOf } from '@framework/screens/bases/call-service';
import { EmployeeRecordListTabBase } from '../bases/employee-record-list-tab-base';
import { RecordListTab } from '../record-tab/record-list-tab';
import { EstabelecimentoAddDialog } from './estabelecimento-add-dialog';
import { EstabelecimentoEnsinoCard } from './estabelecimento-ensino-card';
import type { SchoolRecord } from './school-record';
import { SchoolsService } from './schools-service';

@Component({
  selector: 'estabelecimento-ensino',
  imports: [EstabelecimentoEnsinoCard, RecordListTab],
  template: `
    <record-list-tab step="estabelecimentos-ensino-view" [tab]="this">
      <ng-template let-school>
        <estabelecimentoEnsino-card
          [card]="school"
          [oldCard]="school.old"
          [viewConfig]="viewConfig()"
          (onRefresh)="onRefresh($event)"
        />
      </ng-template>
    </record-list-tab>
  `,
})
export class EstabelecimentoEnsino extends EmployeeRecordListTabBase<SchoolRecord> {
  override service = inject(SchoolsService);
  override prtFunc = operationOf(this.service, 'getEstabelecimentosEnsinoPrt');
  override getFunc = operationOf(this.service, 'getEstabelecimentosEnsino');
  override keyFieldPrt = 'initialId';
  override tabName = 'FenwaColaborador_EstabelecimentosEnsino';
  override addDialog = EstabelecimentoAddDialog;
  override showFab = !this.config.isAppMobile();
}
