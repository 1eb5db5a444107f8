import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, contentChild, input, TemplateRef } from '@angular/core';
import { TourStep } from '../../../core/tour/tour-step';
import { LoadState } from '../../../framework/fields/record/load-state';
import { RecordCards } from '../../../framework/fields/record/record-cards';
import type { EmployeeRecordListTabBase } from '../bases/employee-record-list-tab-base';

/**
 * What every tab with a list shows: the spinner or the failure, then a card for each record, or a
 * heading when there is none. The card is its template, which gets the record.
 */
@Component({
  selector: 'record-list-tab',
  imports: [LoadState, NgTemplateOutlet, RecordCards, TourStep],
  template: `
    @if (tab().loaded() && tab().semErros()) {
      <record-cards
        [tourStep]="step()"
        [empty]="!records().length"
        [noData]="tab().getLabel('noData')"
      >
        @for (record of records(); track record) {
          <ng-container *ngTemplateOutlet="card(); context: { $implicit: record }" />
        }
      </record-cards>
    } @else {
      <load-state [page]="tab()" />
    }
  `,
})
export class RecordListTab<T extends object> {
  readonly tab = input.required<EmployeeRecordListTabBase<T>>();
  /** The list's step in a guided tour. */
  readonly step = input<string>();

  protected readonly card = contentChild.required(TemplateRef);
  protected readonly records = computed(() => this.tab().contentEdit()?.listaVisivel ?? []);
}
