import { Component, inject } from '@angular/core';
import { operationOf } from '@framework/screens/bases/call-service';
import { EmployeeRecordListTabBase } from '../bases/employee-record-list-tab-base';
import { RecordListTab } from '../record-tab/record-list-tab';
import { AgregadoAddDialog } from './agregado-add-dialog';
import { AgregadoCard } from './agregado-card';
import { HOUSEHOLD_VIEW, type HouseholdMember } from './household-member';
import { HouseholdService } from './household-service';

@Component({
  selector: 'agregados',
  imports: [AgregadoCard, RecordListTab],
  template: `
    <record-list-tab step="agregados-list" [tab]="this">
      <ng-template let-member>
        <agregado-card
          [card]="member"
          [oldCard]="member.old"
          [viewConfig]="viewConfig()"
          (onRefresh)="onRefresh($event)"
        />
      </ng-template>
    </record-list-tab>
  `,
})
export class Agregados extends EmployeeRecordListTabBase<HouseholdMember> {
  override service = inject(HouseholdService);
  override prtFunc = operationOf(this.service, 'getAgregadosPrt');
  override getFunc = operationOf(this.service, 'getAgregados');
  override keyFieldPrt = 'cdAgregado';
  override keyFieldNormal = 'cdAgregado';
  override tabName = HOUSEHOLD_VIEW;
  override addDialog = AgregadoAddDialog;
  override showFab = !this.config.isAppMobile();
}
