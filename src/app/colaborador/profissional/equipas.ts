import { Component, inject } from '@angular/core';
import { EmployeeReadTabBase } from '../bases/employee-read-tab-base';
import { ReadListTab } from '../record-tab/read-list-tab';
import { EquipaCard } from './equipa-card';
import { ProfessionalService } from './professional-service';
import type { TeamList } from './team';

@Component({
  selector: 'equipas',
  imports: [EquipaCard, ReadListTab],
  template: `
    <read-list-tab [tab]="this" [records]="contentEdit()?.lista">
      <ng-template let-record>
        <equipa-card [content]="record" [viewConfig]="viewConfig()" />
      </ng-template>
    </read-list-tab>
  `,
})
export class Equipas extends EmployeeReadTabBase<TeamList> {
  readonly #service = inject(ProfessionalService);

  constructor() {
    super();
    this.viewName.set('FenwaColaborador_equipas');
  }

  protected read(employee: string) {
    return this.#service.getInfoEquipas(employee);
  }
}
