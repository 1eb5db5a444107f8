import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  contentChild,
  input,
  TemplateRef,
  untracked,
  viewChildren,
  type ElementRef,
} from '@angular/core';
import { isFocusAdrift } from '@core/keep-focus';
import { TourStep } from '@core/tour/tour-step';
import { LoadState } from '@framework/screens/load-state';
import { RecordCards } from '@framework/records/record-cards';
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
          <div #place (focusin)="visited = tab().keyOf(record)">
            <ng-container *ngTemplateOutlet="card(); context: { $implicit: record }" />
          </div>
        }
      </record-cards>
    } @else {
      <load-state [page]="tab()" />
    }
  `,
  styles: 'div { display: contents }',
})
export class RecordListTab<T extends object> {
  readonly tab = input.required<EmployeeRecordListTabBase<T>>();
  /** The list's step in a guided tour. */
  readonly step = input<string>();

  protected readonly card = contentChild.required(TemplateRef);
  protected readonly records = computed(() => this.tab().contentEdit()?.listaVisivel ?? []);
  /** The key of the card that last had the focus. */
  protected visited?: string;
  private readonly places = viewChildren<ElementRef<HTMLElement>>('place');

  constructor() {
    // After a change all cards are made anew, and in another order: the user stays with theirs.
    afterRenderEffect(() => {
      const places = this.places();
      if (this.visited === undefined || !isFocusAdrift(document)) return;
      const index = untracked(this.records).findIndex(
        (it) => this.tab().keyOf(it) === this.visited,
      );
      (places[index] ?? places[0])?.nativeElement.querySelector('button')?.focus();
    });
  }
}
