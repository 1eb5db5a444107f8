import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatSelectModule } from '@angular/material/select';
import { MatTooltip } from '@angular/material/tooltip';
import { ownTexts } from '@core/config/own-texts';
import { TourStep } from '@core/tour/tour-step';
import { KelPaginatorIntl } from '@framework/fields/paginator/paginator-intl';
import { getPaging, lastPage, pagesAround, pageSizes } from '../rules/paging';
import { GridFilters } from '../state/grid-filters';
import { GridSetup } from '../state/grid-setup';
import { GridState } from '../state/grid-state';
import { cssSize } from './css-size';

@Component({
  selector: 'kel-grid-footer',
  imports: [MatIcon, MatIconButton, MatSelectModule, MatTooltip, NgTemplateOutlet, TourStep],
  templateUrl: './grid-footer.html',
  styleUrl: './grid-footer.scss',
  host: { '[style.--height]': 'height()' },
})
export class GridFooter {
  readonly #setup = inject(GridSetup);
  readonly #intl = inject(KelPaginatorIntl);
  readonly #intlChanges = toSignal(this.#intl.changes, { equal: () => false });
  protected readonly state = inject(GridState);
  protected readonly page = this.state.page;
  protected readonly labels = this.#setup.footerConfig;
  protected readonly activeFilters = inject(GridFilters).activeFilters;
  protected readonly texts = ownTexts({
    pt: { pager: 'Páginas', page: 'Página', readFailed: 'Total desconhecido' },
    en: { pager: 'Pages', page: 'Page', readFailed: 'Total unknown' },
  });

  protected readonly height = computed(() => cssSize(this.#setup.tableConfig().footerHeight));
  /** The text with the row count. After a failed load, "0" would claim that there are no rows. */
  protected readonly count = computed(() => {
    const { number, size, total } = this.page();
    if (this.state.failed()) return this.texts().readFailed;
    if (total < 0) return '';
    return getPaging(this.labels().pagingLabel, number + 1, size, total);
  });
  /** Always includes the current size: else the select would be empty when few rows are left. */
  protected readonly sizeArr = computed(() => {
    const { size, total } = this.page();
    return [...new Set([...pageSizes(total), size])].sort((a, b) => a - b);
  });
  protected readonly pages = computed(() => pagesAround(this.page()));
  protected readonly arrows = computed(() => {
    this.#intlChanges();
    const { number } = this.page();
    const last = lastPage(this.page());
    const intl = this.#intl;
    return {
      back: [
        { icon: 'first_page', name: intl.firstPageLabel, to: 0 },
        { icon: 'chevron_left', name: intl.previousPageLabel, to: Math.max(number - 1, 0) },
      ],
      on: [
        { icon: 'chevron_right', name: intl.nextPageLabel, to: Math.min(number + 1, last) },
        { icon: 'last_page', name: intl.lastPageLabel, to: last },
      ],
    };
  });

  protected turnTo(offset: number): void {
    if (offset !== this.page().number) this.state.onPage(offset);
  }
}
