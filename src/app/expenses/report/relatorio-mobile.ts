import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { FAB_ADD } from '@framework/frame/fab/fab-service';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { LoadState } from '@framework/screens/load-state';
import { whenStored } from '@framework/screens/when-stored';
import { askedEarly } from '@core/asked-early';
import { AuthService } from '@core/auth/auth-service';
import { ownTexts } from '@core/config/own-texts';
import { nothingIfUnread } from '@core/http/read-reply';
import { ExpensesService, REPORTS_VERSION } from '../expenses-service';
import { ExpenseReport } from './expense-report';
import { RelatorioFormMobile } from './relatorio-form-mobile';

/** The server needs a moment before it shows what a submission or a removal has changed. */
const RELOAD_MS = 1000;

/** The selected employee's open report, or the way to their first expense. */
@Component({
  selector: 'relatorio-mobile',
  imports: [LoadState, RelatorioFormMobile],
  template: `
    @if (!loaded()) {
      <load-state [page]="this" />
    } @else if (content(); as report) {
      <h1>{{ labelText('Titulo') }}</h1>
      <relatorio-form-mobile
        [class.old]="isOld()"
        (keydown.enter)="holdPress($event)"
        (keydown.space)="holdPress($event)"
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

    .old {
      opacity: 0.6;
      transition: opacity 200ms 200ms;
      pointer-events: none;
    }
  `,
})
export class RelatorioMobile extends EmployeeViewBase<ExpenseReport | undefined> {
  readonly #auth = inject(AuthService);
  readonly #expenses = inject(ExpensesService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #stored = whenStored(() => this.loaded() && void this.#renew());
  /** It is being read again. */
  protected readonly isOld = signal(false);
  readonly #failedText = ownTexts({
    pt: 'Não foi possível ler o relatório de despesas.',
    en: 'The expense report could not be read.',
  });
  #reading = Promise.resolve<ExpenseReport | undefined>(undefined);
  /** What the latest read has found. */
  #found = '';

  constructor() {
    super();
    this.viewName.set('FenwaExpensesRelatorioMobile');
  }

  /** A new try reads the configuration too, whose loss may be why the last one failed. */
  override start(): Promise<void> {
    this.isOld.set(false);
    if (this.error()) this.viewConfig.set(undefined);
    return super.start();
  }

  /** The reads go out beside the view's. */
  override beforeGetView(): void {
    super.beforeGetView();
    this.#reading = askedEarly(this.#read());
  }

  /** The picker comes with the configuration, where the server's version allows it. */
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

  /** While the report is being read again, keys press as little as the pointer does. */
  protected holdPress(key: Event): void {
    if (this.isOld() && (key.target as Element).matches('button')) key.preventDefault();
  }

  protected hasReports(): boolean {
    return this.#expenses.isVersionAct(REPORTS_VERSION);
  }

  protected override defaultErrorText(): string {
    return this.#failedText();
  }

  /**
   * The form is made anew only if something has changed. Until the answer it takes what the user types,
   * and no presses. Should the session prove lost, it waits for its user.
   */
  async #renew(): Promise<void> {
    const former = this.#found;
    this.isOld.set(true);
    this.#reading = askedEarly(this.#read());
    const isRead = await this.unlessOvertaken(this.#reading.then(() => true, nothingIfUnread));
    if (this.#auth.held()) return this.#renew();
    this.isOld.set(false);
    if (!isRead || this.#found !== former) this.setConfigurations();
  }

  async #read(): Promise<ExpenseReport | undefined> {
    // The view is dropped for each new employee. A reload keeps it, and their configuration too.
    const config =
      this.viewConfig() && !this.isOld() ? Promise.resolve() : this.#expenses.loadUserConfig();
    const read = () => this.#stored.latest(() => this.#expenses.getCurrentHeader());
    const reading = askedEarly(this.#expenses.readSince(REPORTS_VERSION, config, read));
    await this.unlessOvertaken<unknown>(config);
    if (this.hasReports()) this.colabService.showColabAutocompleteVisble();
    const record = await reading;
    this.#found = JSON.stringify([record, this.#expenses.getUserConfig()]);
    return record && new ExpenseReport(record);
  }
}
