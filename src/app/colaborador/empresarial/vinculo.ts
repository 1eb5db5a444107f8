import { Component, inject } from '@angular/core';
import { EmployeeReadTabBase } from '../bases/employee-read-tab-base';
import { ReadListTab } from '../record-tab/read-list-tab';
import { VinculoCard } from './vinculo-card';
import { CompanyInfoService } from './company-info-service';
import type { ContractList } from './company-records';

@Component({
  selector: 'vinculo',
  imports: [VinculoCard, ReadListTab],
  template: `
    <read-list-tab [tab]="this" [records]="contentEdit()?.lista">
      <ng-template let-record>
        <vinculo-card [content]="record" [viewConfig]="viewConfig()" />
      </ng-template>
    </read-list-tab>
  `,
})
export class Vinculo extends EmployeeReadTabBase<ContractList> {
  readonly #service = inject(CompanyInfoService);

  constructor() {
    super();
    this.viewName.set('FenwaColaborador_vinculo');
  }

  protected read(employee: string) {
    return this.#service.getInfoContractos(employee);
  }
}
