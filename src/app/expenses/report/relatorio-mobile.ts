import { Component, inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { FAB_ADD } from '@framework/frame/fab/fab-service';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { LoadState } from '@framework/screens/load-state';
import { whenStored } from '@framework/screens/when-stored';
import { askedEarly } from '@core/asked-early';
import { ownTexts } from '@core/config/own-texts';
import { ExpensesService, REPORTS_VERSION } from '../expenses-service';
import { ExpenseReport } from './expense-report';
import { RelatorioFormMobile } from './relatorio-form-mobile';

/** The server needs a moment before it shows what a submission or a removal has changed. */
const RELOAD_MS = 1000;

/** The selected employee's open report. If there is none, a button adds their first expense. */
@Component({
  selector: 'relatorio-mobile',
  imports: [LoadState, RelatorioFormMobile],
  template: `
    @if (!loaded()) {
      <load-state [page]="this" />
    } @else if (content(); as report) {
      <h1>{{ labelText('Titulo') }}</h1>
      <relatorio-form-mobile
        [content]="report"
        [viewConfig]="viewConfig()"
        (submitted)="onSubmit()"
      />
    } @else {
      <h1 class="kel-no-data kel-state">
        {{ labelText(hasReports() ? 'adicionar' : 'servidorDesatInfo') }}
      </h1>
    }
  `,
  styles: `
    h1:not(.kel-state) {
      margin: 0;
      padding-block: var(--kel-space-3) var(--kel-space-1);
      font: var(--mat-sys-title-large);

      @media (max-width: 599px) {
        padding-inline: var(--kel-space-2);
      }
    }
  `,
})
export class RelatorioMobile extends EmployeeViewBase<ExpenseReport | undefined> {
  readonly #expenses = inject(ExpensesService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #stored = whenStored(() => {
    if (!this.loaded()) return;
    this.loaded.set(false);
    void this.start();
  });
  readonly #failedText = ownTexts({
    pt: 'Não foi possível carregar o relatório de despesas.',
    en: "The expense report couldn't be loaded.",
  });
  #reading = Promise.resolve<ExpenseReport | undefined>(undefined);

  constructor() {
    super();
    this.viewName.set('FenwaExpensesRelatorioMobile');
  }

  /** Requests the report at the same time as the view. */
  override beforeGetView(): void {
    super.beforeGetView();
    const showPicker = this.ifStillCurrent(() => this.colabService.showColabAutocompleteVisble());
    this.#reading = askedEarly(this.#stored.latest(() => this.#read(showPicker)));
  }

  /** Does nothing: `#read` shows the colleague picker if the server's version allows it. */
  override acColaborador(): void {}

  override setConfigurations(): void {
    void this.showWhenRead(this.#reading, (report) => {
      this.content.set(report);
      this.#expenses.setCurrentHeaderSelected(report);
    });
  }

  override configFab(): void {
    if (!this.isVisible('fab')) return;
    this.fabService.take(this, { ...FAB_ADD, visible: 'isFabVisible', click: 'create' });
  }

  isFabVisible(): boolean {
    return this.loaded() && !this.content() && this.hasReports() && this.isVisible('fab');
  }

  create(): void {
    void this.#router.navigate(['Despesa'], { relativeTo: this.#route });
  }

  onSubmit(): void {
    this.loaded.set(false);
    setTimeout(
      this.ifStillCurrent(() => void this.start()),
      RELOAD_MS,
    );
  }

  protected hasReports(): boolean {
    return this.#expenses.isVersionAct(REPORTS_VERSION);
  }

  protected override defaultErrorText(): string {
    return this.#failedText();
  }

  async #read(showPicker: () => void): Promise<ExpenseReport | undefined> {
    // Load the settings again each time: the report's form takes the bank account from them.
    const config = this.#expenses.loadUserConfig();
    const read = () => this.#expenses.getCurrentHeader();
    const reading = askedEarly(this.#expenses.readSince(REPORTS_VERSION, config, read));
    await config;
    if (this.hasReports()) showPicker();
    const record = await reading;
    return record && new ExpenseReport(record);
  }
}
