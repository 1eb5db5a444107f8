import { Component, inject } from '@angular/core';
import { operationOf } from '@framework/screens/bases/call-service';
import { EmployeeRecordListTabBase } from '../../bases/employee-record-list-tab-base';
import { RecordListTab } from '../../record-tab/record-list-tab';
import { RemuneracoesCard } from './remuneracoes-card';
import type { Remuneration } from './remuneration';
import { RemunerationsService } from './remunerations-service';

@Component({
  selector: 'remuneracoes',
  imports: [RemuneracoesCard, RecordListTab],
  template: `
    <record-list-tab step="remuneracoes-list-view" [tab]="this">
      <ng-template let-item>
        <remuneracoes-card [card]="item" [viewConfig]="viewConfig()" />
      </ng-template>
    </record-list-tab>
  `,
})
export class Remuneracoes extends EmployeeRecordListTabBase<Remuneration> {
  override service = inject(RemunerationsService);
  override getFunc = operationOf(this.service, 'getRemuneracoes');
  override usePrt = false;
  override tabName = 'FenwaColaborador_remuneracoes';
}
