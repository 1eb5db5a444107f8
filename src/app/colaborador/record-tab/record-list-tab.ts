import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChild, input, TemplateRef } from '@angular/core';
import type { EmployeeRecordListTabBase } from '../bases/employee-record-list-tab-base';
import { ReadListTab } from './read-list-tab';

/** The list of a tab whose records can be changed. Project a template that renders one card. */
@Component({
  selector: 'record-list-tab',
  imports: [NgTemplateOutlet, ReadListTab],
  template: `
    <read-list-tab
      [tab]="tab()"
      [records]="tab().contentEdit()?.listaVisivel"
      [step]="step()"
      [keyOf]="keyOf"
    >
      <ng-template let-record>
        <ng-container *ngTemplateOutlet="card(); context: { $implicit: record }" />
      </ng-template>
    </read-list-tab>
  `,
})
export class RecordListTab<T extends object> {
  readonly tab = input.required<EmployeeRecordListTabBase<T>>();
  /** The list's step in a guided tour. */
  readonly step = input<string>();

  protected readonly card = contentChild.required(TemplateRef);
  protected readonly keyOf = (record: T) => this.tab().keyOf(record);
}
