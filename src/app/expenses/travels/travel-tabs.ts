import { Component, inject, signal, viewChild, type TemplateRef } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { askedEarly } from '@core/asked-early';
import { ChangedElsewhere } from '@core/changed-elsewhere';
import { nothingIfUnread } from '@core/http/read-reply';
import { KelNgUiTabs, type TabEntryList } from '@framework/fields/tabs/tabs';
import { fileNameOf } from '@framework/files/file-facts';
import { injectDownload } from '@framework/files/inject-download';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { LoadState } from '@framework/screens/load-state';
import { asText } from '@framework/values/texts';
import { ExpensesService, GET_CONFIG, TRAVEL_DETAIL_VERSION } from '../expenses-service';
import { TravelList } from './travel-list';
import type { TravelRecord } from './travel-rows';
import { TravelService } from './travel-service';

/** The selected employee's travels, in a tab for each state. */
@Component({
  selector: 'viagens-grupo-mobile',
  imports: [KelNgUiTabs, LoadState, TravelList],
  template: `
    @if (loaded()) {
      <kel-ng-ui-tabs
        [tabs]="tabs()"
        [selectedIndex]="tabIndex()"
        (selectedIndexChange)="setTabIndex($event)"
      />
    } @else {
      <load-state [page]="this" />
    }

    <ng-template #open><viagens-aberto-mobile /></ng-template>
    <ng-template #closed><viagens-fechadas-mobile /></ng-template>
    <ng-template #concluded><viagens-concluidas-mobile /></ng-template>
  `,
})
export class TravelTabs extends EmployeeViewBase {
  readonly #expenses = inject(ExpensesService);
  readonly #travels = inject(TravelService);
  readonly #download = injectDownload();
  readonly #elsewhere = inject(ChangedElsewhere);
  /**
   * Call this before reading the expense settings again, so that `ChangedElsewhere` forgets the old
   * ones. It checks the settings for changes, because the next travel's advance must be paid into
   * the current bank account.
   */
  readonly #forgetConfig = this.#elsewhere.follow(GET_CONFIG);
  #config!: Promise<unknown>;

  protected readonly tabs = signal<TabEntryList>([]);
  private readonly open = viewChild.required<TemplateRef<unknown>>('open');
  private readonly closed = viewChild.required<TemplateRef<unknown>>('closed');
  private readonly concluded = viewChild.required<TemplateRef<unknown>>('concluded');

  constructor() {
    super();
    this.viewName.set('FenwaExpensesViagensGrupoMobile');
    this.#elsewhere.found
      .pipe(takeUntilDestroyed())
      .subscribe(() => void this.#expenses.loadUserConfig().catch(nothingIfUnread));
    this.#travels
      .getDownloadZip()
      .pipe(takeUntilDestroyed())
      .subscribe((travel) => this.download(travel));
  }

  override ngOnInit(): void {
    // Must come before `super.ngOnInit`: a new process resets the selected employee, and the screen
    // would load twice.
    this.colabService.setWfProc('PAY_PRO_EXP_TRAVEL');
    this.tabIndex.set(this.#travels.getIndexTabViagenMob());
    super.ngOnInit();
  }

  override beforeGetView(): void {
    super.beforeGetView();
    this.#forgetConfig();
    this.#config = askedEarly(this.#expenses.loadUserConfig());
  }

  /**
   * Does nothing: `setConfigurations` shows the colleague picker if the server's version allows it.
   */
  override acColaborador(): void {}

  override setConfigurations(): void {
    const tab = (name: string, key: string, template: TemplateRef<unknown>) => ({
      name,
      visible: this.isVisible(key),
      label: this.getLabel(key),
      template,
    });
    void this.showWhenRead(this.#config, () => {
      this.tabs.set([
        tab('viagensAberto', 'tab1', this.open()),
        tab('viagensFechados', 'tab2', this.closed()),
        tab('viagensConcluidos', 'tab3', this.concluded()),
      ]);
      if (this.isVersionAct()) this.colabService.showColabAutocompleteVisble();
      else this.colabService.hideColabAutocompleteVisble();
    });
  }

  isVersionAct(): boolean {
    return this.#expenses.isVersionAct(TRAVEL_DETAIL_VERSION);
  }

  setTabIndex(index: number): void {
    this.#travels.setIndexTabViagenMob(index);
    this.tabIndex.set(index);
  }

  download(travel: TravelRecord): void {
    const route = `${asText(travel.DEPARTURE_LOCAL)}-${asText(travel.DESTINATION_LOCAL)}`;
    void this.#download(
      asText(travel.ZIP_ATTACHMENTS_DOWNLOAD),
      { filename: fileNameOf(route, 'zip'), mimetype: 'application/zip' },
      this.labelText('downloadMessage'),
    );
  }
}
