import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatPaginator, type PageEvent } from '@angular/material/paginator';
import { firstValueFrom } from 'rxjs';
import { askedEarly } from '@core/asked-early';
import { ConfigService } from '@core/config/config-service';
import { providePaginatorTexts } from '@framework/fields/paginator/paginator-intl';
import { GrowingList } from '@framework/records/growing-list';
import { MoreCards } from '@framework/records/more-cards';
import { RecordCards } from '@framework/records/record-cards';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { LoadState } from '@framework/screens/load-state';
import { RECORD_PROCESS } from '../bases/record-process';
import { AniversarioCard } from './aniversario-card';
import type { Birthday, BirthdayList } from './birthday';
import { BirthdaysService } from './birthdays-service';

/** The upcoming birthdays: a growing list on the phone, and pages in the browser. */
@Component({
  selector: 'app-aniversario',
  imports: [AniversarioCard, LoadState, MatPaginator, MoreCards, RecordCards],
  providers: [providePaginatorTexts()],
  templateUrl: './aniversario.html',
  styles: `
    h2 {
      margin: var(--kel-space-2) 0 0;
      font: var(--mat-sys-title-large);

      @media (max-width: 599px) {
        padding-inline: var(--kel-space-2);
      }
    }

    mat-paginator {
      margin-top: var(--kel-space-2);
      background: none;
    }
  `,
})
export class Aniversario extends EmployeeViewBase<BirthdayList | undefined> {
  readonly #config = inject(ConfigService);
  readonly #birthdays = inject(BirthdaysService).getAniversario().pipe(takeUntilDestroyed());
  #list = askedEarly(firstValueFrom(this.#birthdays));

  protected readonly cards = new GrowingList<Birthday>();
  readonly visibleCards = this.cards.visible;
  readonly sliceBy = this.cards.sliceBy;
  readonly anivPageSize = signal(10);
  readonly anivPageIndex = signal(0);

  protected readonly count = computed(() => this.cards.items().length);
  protected readonly page = computed(() => {
    const start = this.anivPageIndex() * this.anivPageSize();
    return this.cards.items().slice(start, start + this.anivPageSize());
  });

  constructor() {
    super();
    this.viewName.set('FenwaColaborador_aniversarios');
    this.colabService.setWfProc(RECORD_PROCESS);
  }

  /** Reads the list again only after a failure: it doesn't depend on the selected employee. */
  override start(): Promise<void> {
    if (this.error()) this.#list = askedEarly(firstValueFrom(this.#birthdays));
    return super.start();
  }

  override acColaborador(): void {
    this.colabService.hideColabAutocompleteVisble();
  }

  override setConfigurations(): void {
    void this.showWhenRead(this.#list, (list) => {
      if (!this.content()) this.cards.set(list.lista);
      this.content.set(list);
    });
  }

  changePage({ pageSize, pageIndex }: PageEvent): void {
    this.anivPageSize.set(pageSize);
    this.anivPageIndex.set(pageIndex);
  }

  loadMore(): void {
    this.cards.loadMore();
  }

  isMobile(): boolean {
    return this.#config.isAppMobile();
  }
}
