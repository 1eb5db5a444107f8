import {
  Component,
  computed,
  effect,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
} from '@angular/core';
import { MatPaginator, type PageEvent } from '@angular/material/paginator';
import { TourStep } from '@core/tour/tour-step';
import { providePaginatorTexts } from './paginator-intl';

// Public API: organisations' own screens use these.

const PAGE_SIZES = [1, 5, 10, 50, 250];

/**
 * Splits a list that the screen has loaded as a whole into pages. The screen renders the items that
 * `visibleListOfValues` emits.
 */
@Component({
  selector: 'kel-ng-ui-paginator',
  imports: [MatPaginator, TourStep],
  providers: [providePaginatorTexts()],
  template: `
    <ng-content />
    @if (showPaginator()) {
      <mat-paginator
        tourStep="ui-paginator"
        [length]="items().length"
        [pageIndex]="pageIndex()"
        [pageSize]="pageSize()"
        [pageSizeOptions]="pageSizeOptions()"
        (page)="turnTo($event)"
      />
    }
  `,
  styles: ':host { display: block }',
})
export class KelNgUiPaginator<T> {
  readonly listOfValues = input<readonly T[] | null>();
  /** The page size until the user picks one. Without it the whole list is one page. */
  readonly size = input<number>();
  readonly showPaginator = input(true);
  readonly visibleListOfValues = output<T[]>();

  readonly #pickedSize = signal(0);

  protected readonly items = computed(() => this.listOfValues() ?? []);
  protected readonly pageSize = computed(
    () => this.#pickedSize() || this.size() || this.items().length,
  );
  protected readonly pageIndex = linkedSignal({
    source: () => [this.items(), this.pageSize()],
    computation: () => 0,
  });
  /** Offers a page size only if the list is longer than the next smaller one. */
  protected readonly pageSizeOptions = computed(() =>
    PAGE_SIZES.filter((_, index) => index === 0 || this.items().length > PAGE_SIZES[index - 1]),
  );

  constructor() {
    effect(() => {
      const start = this.pageIndex() * this.pageSize();
      const page = this.items().slice(start, start + this.pageSize());
      untracked(() => this.visibleListOfValues.emit(page));
    });
  }

  protected turnTo({ pageIndex, pageSize }: PageEvent): void {
    if (pageSize !== this.pageSize()) this.#pickedSize.set(pageSize);
    this.pageIndex.set(pageIndex);
  }
}
