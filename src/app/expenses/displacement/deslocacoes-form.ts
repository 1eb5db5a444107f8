import { Component, DestroyRef, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { AbstractControl, FormGroup } from '@angular/forms';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { Router } from '@angular/router';
import type { Observable } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { isoDay } from '@framework/dates/iso-day';
import { KelNgUiField } from '@framework/fields/field/field';
import { autoField, dateField } from '@framework/fields/field/field-records';
import { ColleagueName } from '@framework/frame/colleague/colleague-name';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import {
  followAnswer,
  followNewStart,
  followStart,
  startAnewWith,
} from '@framework/records/follow-answer';
import { RecordSaveState } from '@framework/records/record-save-state';
import { RecordScreen } from '@framework/records/record-screen';
import { operationOf } from '@framework/screens/bases/call-service';
import { FormBase } from '@framework/screens/bases/form-base';
import { asText } from '@framework/values/texts';
import type { FormSpec } from '@framework/view-config/form-spec';
import { isLocked } from '@framework/view-config/switched-fields';
import { injectGoBack, injectGoBackAfterSave } from '@framework/screens/inject-go-back';
import { LoadState } from '@framework/screens/load-state';
import { TryAgain } from '@framework/screens/try-again';
import { countryField, countryText } from '../common-fields';
import type { NamedRow } from '../expense-rows';
import { ExpensesService } from '../expenses-service';
import { lastChosen, takeOnly } from '../form-controls';
import { answerOf } from '../look-up-rows';
import { ExpenseDisplacement, nightsBetween } from './expense-displacement';
import { ExpensesTempService } from './expenses-temp-service';

/** One displacement of the open report: on its own route, or as a row of a parent form. */
@Component({
  selector: 'app-deslocacoes-form',
  imports: [
    ColleagueName,
    KelNgUiField,
    LoadState,
    MatIcon,
    MatIconButton,
    RecordSaveState,
    RecordScreen,
    TryAgain,
  ],
  templateUrl: './deslocacoes-form.html',
  styleUrl: './deslocacoes-form.scss',
})
export class DeslocacoesForm extends FormBase<ExpenseDisplacement> {
  /** The parent form. If set, this form is one of its rows, and not a page of its own. */
  readonly context = input<object>();
  readonly controller = input<FormGroup>();
  readonly idx = input<number>();

  readonly #expenses = inject(ExpensesService);
  readonly #period = inject(ExpensesTempService);
  readonly #config = inject(ConfigService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #toolbar = inject(ToolbarService);
  readonly #router = inject(Router);
  readonly #lifetime = inject(DestroyRef);
  /** The country whose zones are offered. */
  readonly #countryId = lastChosen(() => this.#control(this.country), 'ID');

  readonly goBack = injectGoBack();
  readonly showPaises = countryText;
  readonly showZonas = (zone: NamedRow) => asText(zone.description);

  protected readonly country = countryField('paisDeslocacao', this.#expenses, this.showPaises);
  protected readonly zone = autoField<NamedRow>('zonaDeslocacao', {
    code: 'id',
    text: 'description',
    show: this.showZonas,
    scope: this.#countryId,
    search: (text, id) => this.#expenses.getZonasAc(text, id, this.#countryId()),
  });
  protected readonly startDate = dateField('dataInicioDeslocacao');
  protected readonly endDate = dateField('dataFimDeslocacao', 'dataInicioDeslocacao');
  protected readonly nights = { name: 'numNoitesDeslocacao', type: 'number' } as const;
  protected readonly fields = [
    { field: this.country, width: 'half' },
    { field: this.zone, width: 'half' },
    { field: this.startDate, width: 'third first' },
    { field: this.endDate, width: 'third' },
    { field: this.nights, width: 'third' },
  ];

  constructor() {
    super();
    this.viewName.set('FenwaExpensesDeslocacaoForm');
    this.mode.set('insert');
    this.service.set(this.#expenses);
    this.submitFn.set(operationOf(this.#expenses, 'setDeslocacaoMobile'));
    this.submitted.subscribe(injectGoBackAfterSave());
  }

  override ngOnInit(): void {
    if (!this.context()) {
      // Hides the colleague picker. If the user picked someone now, that person's displacement
      // would go into the report of the previous employee.
      this.#colleagues.hideColabAutocompleteVisble();
      if (!this.#expenses.getCurrentHeaderSelected()) return this.goBack();
      this.content.set(this.#expenses.getCurrentDeslocacao() ?? new ExpenseDisplacement());
    }
    super.ngOnInit();
  }

  override setConfigurations(): void {
    if (!this.context()) {
      this.#toolbar.setHeaderLocation({
        order: 2,
        name: this.labelText('Titulo'),
        route: this.#router.url,
      });
    }
    super.setConfigurations();
  }

  override configFab(): void {
    if (!this.context()) super.configFab();
  }

  /** A new displacement may open with all fields filled in, and can then be saved unchanged. */
  override needsChange(): boolean {
    return this.isEditMode();
  }

  override setFormDefaultValues(): void {
    const stay = this.content();
    const { id_country, id_zone } = this.#expenses.getUserConfig()?.user_last_country ?? {};
    if (id_country) stay.paisDeslocacao ||= { ID: id_country, NAME: '' };
    const isLastCountry = !!id_country && asText(stay.paisDeslocacao?.ID) === asText(id_country);
    if (id_zone && isLastCountry) stay.zonaDeslocacao ||= { id: id_zone, description: '' };
    if (this.context()) {
      const orToday = (day: unknown) => this.dateService.formatDate(day || new Date(), 'YYYYMMDD');
      stay.dataInicioDeslocacao ||= orToday(this.#period.getDateStart());
      stay.dataFimDeslocacao ||= orToday(this.#period.getDateEnd());
    }
    super.setFormDefaultValues();
  }

  override setInitialValueCheck(): void {
    const form = this.form();
    const [zone, start, end, nights] = [this.zone, this.startDate, this.endDate, this.nights].map(
      (field) => this.#control(field),
    );
    if (!this.isAppMobile()) {
      this.#subscribeWhileAlive(this.#period.getDataIni(), (day) => this.#startPeriod(day));
      this.#subscribeWhileAlive(this.#period.getDataFim(), (day) => this.#endPeriod(day));
    }
    const [first, last] = [this.#period.getDateStart(), this.#period.getDateEnd()];
    if (this.idx() && first) this.#startPeriod(first);
    if (this.idx() && last) this.#endPeriod(last);
    startAnewWith(form, this.#countryId, zone);
    takeOnly(this, this.zone, zone, () => true, answerOf);
    (this.isEditMode() ? followStart : followNewStart)(start, end);
    const count = () => nightsBetween(start.value, end.value);
    if (isLocked(nights) && !this.isEditMode()) nights.setValue(count());
    followAnswer(form, () => `${isoDay(start.value)} ${isoDay(end.value)}`, nights, count);
    super.setInitialValueCheck();
  }

  isAppMobile(): boolean {
    return this.#config.isAppMobile();
  }

  protected override buildForm(spec: FormSpec): FormGroup {
    const row = this.context() && this.controller();
    return row && Object.keys(row.controls).length ? row : super.buildForm(spec);
  }

  #control({ name }: { name: string }): AbstractControl {
    return this.form().controls[name];
  }

  /** Subscribes until this form is destroyed. The streams of `ExpensesTempService` outlive it. */
  #subscribeWhileAlive<T>(stream: Observable<T>, react: (value: T) => void): void {
    stream.pipe(takeUntilDestroyed(this.#lifetime)).subscribe(react);
  }

  #startPeriod(day: unknown): void {
    if (!this.isAppMobile()) this.startDate.minDate = day;
    this.#control(this.startDate).setValue(day);
  }

  #endPeriod(day: unknown): void {
    if (!this.isAppMobile()) this.startDate.maxDate = this.endDate.maxDate = day;
    this.#control(this.endDate).setValue(day);
  }
}
