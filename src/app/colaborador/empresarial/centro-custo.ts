import { Component, inject } from '@angular/core';
import { EmployeeReadTabBase } from '../bases/employee-read-tab-base';
import { ReadListTab } from '../record-tab/read-list-tab';
import { CentroCustoCard } from './centrocusto-card';
import { CompanyInfoService } from './company-info-service';
import type { CostCentreList } from './company-records';

@Component({
  selector: 'centro-custo',
  imports: [CentroCustoCard, ReadListTab],
  template: `
    <read-list-tab step="centro-custo-view" [tab]="this" [records]="contentEdit()?.lista">
      <ng-template let-record>
        <centrocusto-card [content]="record" [viewConfig]="viewConfig()" />
      </ng-template>
    </read-list-tab>
  `,
})
export class CentroCusto extends EmployeeReadTabBase<CostCentreList> {
  readonly #service = inject(CompanyInfoService);

  constructor() {
    super();
    this.viewName.set('FenwaColaborador_centroCustos');
  }

  protected read(employee: string) {
    return this.#service.getInfoCustos(employee);
  }
}
