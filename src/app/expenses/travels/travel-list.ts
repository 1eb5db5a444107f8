import { Component, DestroyRef, HOST_TAG_NAME, inject, input, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { from, mergeMap, type Subscription } from 'rxjs';
import { askedEarly } from '@core/asked-early';
import { nothingIfUnread } from '@core/http/read-reply';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { FAB_ADD } from '@framework/frame/fab/fab-service';
import { GrowingList } from '@framework/records/growing-list';
import { MoreCards } from '@framework/records/more-cards';
import { RecordCards } from '@framework/records/record-cards';
import { ViewBase } from '@framework/screens/bases/view-base';
import { LoadState } from '@framework/screens/load-state';
import { whenStored } from '@framework/screens/when-stored';
import { ExpensesService } from '../expenses-service';
import { TravelCard } from './card/travel-card';
import { TravelForm } from './travel-form';
import type { TravelRecord } from './travel-rows';
import { TravelService } from './travel-service';

/** The view and travel status of each list, by its selector. */
const LISTS: Record<string, { view: string; status: string; canPlan?: true }> = {
  'viagens-aberto-mobile': { view: 'FenwaExpensesViagensAbertoMobile', status: 'O', canPlan: true },
  'viagens-fechadas-mobile': { view: 'FenwaExpensesViagensFechadasoMobile', status: 'C' },
  'viagens-concluidas-mobile': { view: 'FenwaExpensesViagensConcluidasMobile', status: 'Z' },
};

/** The method of `TravelService` that reads each part of a travel. */
const READERS = {
  DISPLACEMENTS: 'getDisplacements',
  EXPENSES: 'getTravelExpenses',
  ADVANCEMENT: 'getTravelAdvancement',
} as const;

type Part = keyof typeof READERS;

/**
 * Over HTTP/1.1, a browser sends only six requests at a time to one server: leave some of them for
 * the user's next action.
 */
const READS_AT_ONCE = 3;

/** The travels of one state, as cards. */
@Component({
  selector: 'viagens-aberto-mobile, viagens-fechadas-mobile, viagens-concluidas-mobile',
  imports: [LoadState, MoreCards, RecordCards, TravelCard],
  template: `
    @if (loaded()) {
      <record-cards [empty]="!cards.items().length" [noData]="getLabel('noData')">
        @for (travel of visibleCards(); track travel.ID) {
          <travel-card
            [travel]="travel"
            [viewConfig]="viewConfig()"
            [context]="this"
            [style.min-height.px]="travel.DISPLACEMENTS ? null : cards.heights()[$index]"
            (opened)="cards.leave(placeName())"
            (onRefresh)="refresh()"
          />
        }
      </record-cards>
      <more-cards [list]="cards" />
    } @else {
      <load-state [page]="this" />
    }
  `,
  styles: `
    record-cards {
      grid-template-columns: repeat(auto-fill, minmax(min(100%, max(20rem, 26%)), 1fr));
    }
  `,
})
export class TravelList extends ViewBase<TravelRecord[]> {
  readonly status = input<string>();

  readonly #list = LISTS[inject(HOST_TAG_NAME)];
  readonly #expenses = inject(ExpensesService);
  readonly #travels = inject(TravelService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #mayCreate = signal(true);
  readonly #stored = whenStored(() => this.loaded() && void this.refresh());
  #firstRead!: Promise<TravelRecord[]>;
  #partReads?: Subscription;

  protected readonly cards = new GrowingList<TravelRecord>();
  readonly visibleCards = this.cards.visible;

  constructor() {
    super();
    this.viewName.set(this.#list.view);
    inject(DestroyRef).onDestroy(() => this.#partReads?.unsubscribe());
  }

  override beforeGetView(): void {
    super.beforeGetView();
    if (this.#list.canPlan) void this.#askWhetherMayCreate();
    if (!this.status()) this.#travels.setStatusValues(this.#list.status);
    // `TravelTabs`, the parent screen, has just read the configuration, unless the server refused
    // it.
    const config = this.#expenses.getUserConfig() ?? this.#expenses.loadUserConfig();
    this.#firstRead = askedEarly(Promise.all([this.#read(), config]).then(([travels]) => travels));
  }

  override setConfigurations(): void {
    void this.showWhenRead(this.#firstRead, (travels) => {
      this.cards.set(travels, this.placeName());
      this.#take(travels);
    });
  }

  override configFab(): void {
    if (!this.#list.canPlan) return;
    this.fabService.take(this, { ...FAB_ADD, visible: 'isFabVisible', click: 'adicionarViagen' });
  }

  isFabVisible(): boolean {
    return this.isVisible('fab') && this.#mayCreate();
  }

  adicionarViagen(): void {
    this.#travels.setSelectedTravelForm(new TravelForm());
    void this.#router.navigate(['viagen'], { relativeTo: this.#route });
  }

  loadMore(): void {
    this.cards.loadMore();
  }

  /**
   * Keeps the cards while it reads, then shows as many as before, so that the user keeps their
   * place.
   */
  async refresh(): Promise<void> {
    try {
      const travels = await this.unlessOvertaken(this.#read());
      for (const travel of travels) {
        travel.DISPLACEMENTS = this.content().find(({ ID }) => ID === travel.ID)?.DISPLACEMENTS;
      }
      this.cards.update(() => travels);
      this.#take(travels);
    } catch (failure) {
      this.handleError(failure);
    }
  }

  /** The place in one colleague's list must not count for another's. */
  protected placeName(): string {
    return `${this.viewName()} ${this.#colleagues.getSelectedOrOwn()}`;
  }

  #read(): Promise<TravelRecord[]> {
    const status = this.status() || this.#list.status;
    const employee = this.#colleagues.getSelectedOrOwn();
    return this.#stored.latest(() => this.#travels.getTravels(employee, status));
  }

  async #askWhetherMayCreate(): Promise<void> {
    this.#mayCreate.set((await this.#colleagues.checkColaborador().catch(nothingIfUnread)) ?? true);
  }

  /**
   * Shows the travels and reads their parts. The displacements come first, in the order of the
   * cards, since the cards show only them.
   */
  #take(travels: TravelRecord[]): void {
    this.content.set(travels);
    const parts = (this.#list.canPlan ? Object.keys(READERS) : ['DISPLACEMENTS']) as Part[];
    const reads = parts.flatMap((part) => travels.map((it) => () => this.#readPart(it, part)));
    this.#partReads?.unsubscribe();
    this.#partReads = from(reads)
      .pipe(mergeMap((read) => read(), READS_AT_ONCE))
      .subscribe(() => this.cards.update((cards) => [...cards]));
  }

  async #readPart(travel: TravelRecord, part: Part): Promise<void> {
    const value = await this.#travels[READERS[part]](travel.ID).catch(nothingIfUnread);
    if (value) Object.assign(travel, { [part]: value });
    if (part === 'DISPLACEMENTS') travel.displacementsUnknown = !travel.DISPLACEMENTS;
  }
}
