import { Component, inject } from '@angular/core';
import { operationOf } from '@framework/screens/bases/call-service';
import { EmployeeRecordListTabBase } from '../../bases/employee-record-list-tab-base';
import { RecordListTab } from '../../record-tab/record-list-tab';
import { EntidadesRetencaoCard } from './entidades-retencao-card';
import type { WithholdingEntity } from './withholding-entity';
import { WithholdingEntitiesService } from './withholding-entities-service';

@Component({
  selector: 'entidades-retencao',
  imports: [EntidadesRetencaoCard, RecordListTab],
  template: `
    <record-list-tab [tab]="this">
      <ng-template let-item>
        <entidades-retencao-card [card]="item" [viewConfig]="viewConfig()" />
      </ng-template>
    </record-list-tab>
  `,
})
export class EntidadesRetencao extends EmployeeRecordListTabBase<WithholdingEntity> {
  override service = inject(WithholdingEntitiesService);
  override getFunc = operationOf(this.service, 'getEntidadeRetencao');
  override usePrt = false;
  override tabName = 'FenwaColaborador_entidadesRetencoes';
}
