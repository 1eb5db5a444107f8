import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChild, input, TemplateRef } from '@angular/core';
import { TourStep } from '@core/tour/tour-step';
import { RecordCards } from '@framework/records/record-cards';
import { LoadState, type LoadingScreen } from '@framework/screens/load-state';

/**
 * The list of a tab that only reads: the spinner or the failure, then a card for each record, or a
 * heading when there is none. The card is its template, which gets the record and its `index`.
 */
@Component({
  selector: 'read-list-tab',
  imports: [LoadState, NgTemplateOutlet, RecordCards, TourStep],
  template: `
    @if (tab().loaded()) {
      <record-cards
        [tourStep]="step()"
        [empty]="!records()?.length"
        [noData]="tab().labelText('noData')"
      >
        @for (record of records(); track $index) {
          <ng-container *ngTemplateOutlet="card(); context: { $implicit: record, index: $index }" />
        }
      </record-cards>
    } @else {
      <load-state [page]="tab()" />
    }
  `,
})
export class ReadListTab {
  readonly tab = input.required<
    LoadingScreen & { loaded(): boolean; labelText(key: string): string }
  >();
  readonly records = input.required<readonly object[] | undefined>();
  /** The list's step in a guided tour. */
  readonly step = input<string>();

  protected readonly card = contentChild.required(TemplateRef);
}
