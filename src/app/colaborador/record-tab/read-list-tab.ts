import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  contentChild,
  input,
  TemplateRef,
  untracked,
  viewChildren,
  type ElementRef,
} from '@angular/core';
import { isFocusAdrift } from '@core/keep-focus';
import { TourStep } from '@core/tour/tour-step';
import { RecordCards } from '@framework/records/record-cards';
import { LoadState, type LoadingScreen } from '@framework/screens/load-state';

/**
 * The list of a tab. Shows a spinner or an error, then a card for each record, or the view's text
 * `noData` if there are none. The projected template renders one card: it gets the record and its
 * `index`.
 */
@Component({
  selector: 'read-list-tab',
  imports: [LoadState, NgTemplateOutlet, RecordCards, TourStep],
  template: `
    @if (tab().loaded() && !tab().error()) {
      <record-cards
        [tourStep]="step()"
        [empty]="!records()?.length"
        [noData]="tab().labelText('noData')"
      >
        @for (record of records(); track record) {
          <div #place (focusin)="visited = keyOf()(record, $index)">
            <ng-container
              *ngTemplateOutlet="card(); context: { $implicit: record, index: $index }"
            />
          </div>
        }
      </record-cards>
    } @else {
      <load-state [page]="tab()" />
    }
  `,
  styles: 'div { display: contents }',
})
export class ReadListTab<T extends object> {
  readonly tab = input.required<
    LoadingScreen & { loaded(): boolean; labelText(key: string): string }
  >();
  readonly records = input.required<readonly T[] | undefined>();
  /** The list's step in a guided tour. */
  readonly step = input<string>();
  /** The key by which a record is recognised after the list is read again. */
  readonly keyOf = input<(record: T, index: number) => unknown>((_, index) => index);

  protected readonly card = contentChild.required(TemplateRef);
  /** The key of the card that last had the focus. */
  protected visited?: unknown;
  private readonly places = viewChildren<ElementRef<HTMLElement>>('place');

  constructor() {
    // After a change all cards are rendered anew: return the focus to the card that had it.
    afterRenderEffect(() => {
      const places = this.places();
      if (this.visited === undefined || !isFocusAdrift(document)) return;
      const [records, keyOf] = untracked(() => [this.records() ?? [], this.keyOf()] as const);
      const index = records.findIndex((record, at) => keyOf(record, at) === this.visited);
      (places[index] ?? places[0])?.nativeElement.querySelector('button')?.focus();
    });
  }
}
