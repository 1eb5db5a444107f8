import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { askedEarly } from '@core/asked-early';
import { ownTexts } from '@core/config/own-texts';
import { HttpApiService } from '@core/http/http-api-service';
import { nothingIfUnread } from '@core/http/read-reply';
import { fileNameOf } from '@framework/files/file-facts';
import { injectDownload } from '@framework/files/inject-download';
import { FAB_ADD } from '@framework/frame/fab/fab-service';
import { GrowingList } from '@framework/records/growing-list';
import { MoreCards } from '@framework/records/more-cards';
import { RecordCards } from '@framework/records/record-cards';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { LoadState } from '@framework/screens/load-state';
import { whenStored } from '@framework/screens/when-stored';
import { UnreadList } from '@framework/screens/unread-list';
import { ExpensesService, REPORTS_VERSION } from '../expenses-service';
import { AdvanceService } from './advance-service';
import type { AdvancementRecord } from './advancement';
import { AdvancementCard } from './advancement-card';

const REFRESH_PAUSE_MS = 1000;

/** The running advances of the selected employee. */
@Component({
  selector: 'app-adiantamento-mobile',
  imports: [AdvancementCard, LoadState, MoreCards, RecordCards, UnreadList],
  template: `
    @if (loaded()) {
      @if (namesReadFailed()) {
        <unread-list [text]="namesReadFailedText()" (again)="readNames()" />
      }
      <record-cards
        [empty]="!cards.items().length"
        [noData]="getLabel(isVersionAct() ? 'adicionar' : 'servidorDesatInfo')"
      >
        @for (advance of visibleCards(); track advance) {
          <advancement-card
            [advancement]="advance"
            [viewConfig]="viewConfig()"
            (onRefresh)="refresh()"
            (onPrint)="download($event, $event.REPORTLINK)"
            (onDocument)="download($event, $event.HEADERLINK)"
          />
        }
      </record-cards>
      <more-cards [list]="cards" />
    } @else {
      <load-state [page]="this" />
    }
  `,
  styles: `
    @media (min-width: 120em) {
      record-cards {
        grid-template-columns: repeat(5, minmax(0, 1fr));
      }
    }
  `,
})
export class AdvancesScreen extends EmployeeViewBase<AdvancementRecord[]> {
  readonly #expenses = inject(ExpensesService);
  readonly #advances = inject(AdvanceService);
  readonly #http = inject(HttpApiService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #stored = whenStored(() => this.loaded() && this.refresh());
  readonly #download = injectDownload();
  #read!: Promise<AdvancementRecord[]>;

  protected readonly cards = new GrowingList<AdvancementRecord>();
  readonly visibleCards = this.cards.visible;
  protected readonly namesReadFailed = signal(false);
  protected readonly namesReadFailedText = ownTexts({
    pt: 'Não foi possível carregar alguns dados dos adiantamentos.',
    en: "Some details of the advances couldn't be loaded.",
  });

  constructor() {
    super();
    this.viewName.set('FenwaExpensesAdiantamentoMobile');
    void this.readNames();
  }

  /**
   * After a failure, also reads the employee's settings again, and the advance types and currencies
   * if they're missing: these reads may have failed too.
   */
  override start(): Promise<void> {
    if (this.error()) {
      this.viewConfig.set(undefined);
      void this.readNames();
    }
    return super.start();
  }

  override beforeGetView(): void {
    super.beforeGetView();
    this.#read = askedEarly(this.#readAdvances());
  }

  /** Does nothing: `#readAdvances` shows the colleague picker, unless the server is too old. */
  override acColaborador(): void {}

  override setConfigurations(): void {
    void this.showWhenRead(this.#read, (advances) => {
      this.content.set(advances);
      this.cards.set(advances);
    });
  }

  override configFab(): void {
    this.fabService.take(this, { ...FAB_ADD, visible: 'isFabVisible', click: 'add' });
  }

  /** Reads the advance types and the currencies, whose names the cards show. */
  protected async readNames(): Promise<void> {
    this.namesReadFailed.set(false);
    const [currencies, types] = await Promise.all([
      this.#expenses.currencies().catch(nothingIfUnread),
      this.#expenses.advanceTypes().catch(nothingIfUnread),
    ]);
    this.namesReadFailed.set(!currencies || !types);
  }

  isVersionAct(): boolean {
    return this.#expenses.isVersionAct(REPORTS_VERSION);
  }

  isFabVisible(): boolean {
    return this.loaded() && this.isVersionAct() && this.isVisible('fab');
  }

  add(): void {
    void this.#router.navigate(['AdiantamentoForm'], { relativeTo: this.#route });
  }

  refresh(): void {
    this.loaded.set(false);
    setTimeout(
      this.ifStillCurrent(() => void this.start()),
      REFRESH_PAUSE_MS,
    );
  }

  protected download(advance: AdvancementRecord, link = ''): void {
    void this.#download(this.#http.getHttpServer() + link, {
      filename: fileNameOf(advance.REFERENCE, 'pdf'),
      mimetype: advance.PAY_DOC_MIMETYPE || 'application/pdf',
    });
  }

  async #readAdvances(): Promise<AdvancementRecord[]> {
    // A loaded view means a refresh for the same employee, whose configuration is still valid.
    const config = this.viewConfig() ? Promise.resolve() : this.#expenses.loadUserConfig();
    const read = () => this.#stored.latest(() => this.#advances.getOnGoingAdvancements());
    const reading = askedEarly(this.#expenses.readSince(REPORTS_VERSION, config, read));
    await this.unlessOvertaken<unknown>(config);
    // Show the picker before the list arrives: if the list fails, the user can still pick someone
    // else.
    if (this.isVersionAct()) this.colabService.showColabAutocompleteVisble();
    return (await reading) ?? [];
  }
}
