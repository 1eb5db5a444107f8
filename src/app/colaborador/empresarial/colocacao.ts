import { Component, inject } from '@angular/core';
import { EmployeeReadTabBase } from '../bases/employee-read-tab-base';
import { RecordList } from '../bases/record-list';
import { ReadListTab } from '../record-tab/read-list-tab';
import { ColocacaoCard } from './colocacao-card';
import { CompanyInfoService } from './company-info-service';
import { PLACEMENT_VIEW, type PlacementList } from './placement-record';

@Component({
  selector: 'colocacao',
  imports: [ColocacaoCard, ReadListTab],
  template: `
    <read-list-tab step="colocacao-view" [tab]="this" [records]="contentEdit()?.lista">
      <ng-template let-placement>
        <colocacao-card [card]="placement" [viewConfig]="viewConfig()" />
      </ng-template>
    </read-list-tab>
  `,
})
export class Colocacao extends EmployeeReadTabBase<PlacementList> {
  readonly #service = inject(CompanyInfoService);

  constructor() {
    super();
    this.viewName.set(PLACEMENT_VIEW);
  }

  protected async read(employee: string): Promise<PlacementList> {
    const [{ lista }, general] = await Promise.all([
      this.#service.getInfoEmpresas(employee),
      this.#service.getInfoGeral(employee),
    ]);
    return new RecordList(general.id ? lista.map((placement) => general.complete(placement)) : []);
  }
}
