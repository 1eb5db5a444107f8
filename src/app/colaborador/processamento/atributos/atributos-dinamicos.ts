import { Component, inject } from '@angular/core';
import { EmployeeReadTabBase } from '../../bases/employee-read-tab-base';
import { ReadListTab } from '../../record-tab/read-list-tab';
import { AtributoCard } from './atributo-card';
import { ATTRIBUTES_VIEW, type DynamicAttributeList } from './dynamic-attribute';
import { DynamicAttributesService } from './dynamic-attributes-service';

@Component({
  selector: 'app-atributos-dinamicos',
  imports: [AtributoCard, ReadListTab],
  template: `
    <read-list-tab step="atributos-dinamicos-list-view" [tab]="this" [records]="content()?.lista">
      <ng-template let-item>
        <app-atributo-card [atributo]="item" [viewConfig]="viewConfig()" />
      </ng-template>
    </read-list-tab>
  `,
})
export class AtributosDinamicos extends EmployeeReadTabBase<DynamicAttributeList> {
  readonly #service = inject(DynamicAttributesService);
  protected override locationKey = 'locationLabel';

  constructor() {
    super();
    this.viewName.set(ATTRIBUTES_VIEW);
  }

  protected read(employee: string) {
    return this.#service.getAtrDinamicos(employee);
  }
}
