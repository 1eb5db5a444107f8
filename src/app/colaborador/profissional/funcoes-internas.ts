import { Component, inject } from '@angular/core';
import { EmployeeReadTabBase } from '../bases/employee-read-tab-base';
import { ReadListTab } from '../record-tab/read-list-tab';
import { FuncoesInternasCard } from './funcoes-internas-card';
import { FUNCTIONS_VIEW, type InternalFunction } from './internal-function';
import { ProfessionalService } from './professional-service';

@Component({
  selector: 'app-funcoes-internas',
  imports: [FuncoesInternasCard, ReadListTab],
  template: `
    <read-list-tab [tab]="this" [records]="content()">
      <ng-template let-card let-index="index">
        <app-funcoes-internas-card [card]="card" [index]="index" [viewConfig]="viewConfig()" />
      </ng-template>
    </read-list-tab>
  `,
})
export class FuncoesInternas extends EmployeeReadTabBase<InternalFunction[]> {
  readonly #service = inject(ProfessionalService);

  constructor() {
    super();
    this.viewName.set(FUNCTIONS_VIEW);
  }

  protected read() {
    return this.#service.getFuncoesInternas();
  }
}
