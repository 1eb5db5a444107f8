import type { StepperSelectionEvent } from '@angular/cdk/stepper';
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import type { TemplateRef } from '@angular/core';
import { FormControl, type AbstractControl } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ActivatedRoute, Router } from '@angular/router';
import { AuthService } from '@core/auth/auth-service';
import type { ApiResponse } from '@core/http/api-response';
import { injectTellSave, toSaveResult } from '@core/http/save-result';
import { setByUser } from '@framework/fields/control-binding';
import { KelNgUiField } from '@framework/fields/field/field';
import { KelNgUiStepper } from '@framework/fields/stepper/stepper';
import type { StepperFormEntry } from '@framework/fields/stepper/stepper-form-entry';
import { autoField, chipsField, dateField } from '@framework/fields/field/field-records';
import { accountOf, followAnswer } from '@framework/records/follow-answer';
import { ListPlace } from '@framework/records/list-place';
import { RecordCards } from '@framework/records/record-cards';
import { operationOf } from '@framework/screens/bases/call-service';
import { FormBase } from '@framework/screens/bases/form-base';
import { FieldRow } from '@framework/view-config/field-row';
import { setStoredRecord, startAnew } from '@framework/view-config/proposals';
import { switchControl } from '@framework/view-config/switched-fields';
import { LoadState } from '@framework/screens/load-state';
import { TryAgain } from '@framework/screens/try-again';
import { costCentreField, divisionField, paymentTypeField, projectField } from '../common-fields';
import { DeslocacaoCardMobile } from '../displacement/deslocacao-card-mobile';
import { ExpenseDisplacement } from '../displacement/expense-displacement';
import type { AvailableAdvance, PaymentCard } from '../expense-rows';
import { ExpensesService, REPORTS_VERSION } from '../expenses-service';
import { changesOf, hasFields, lastChosen, takeOnly } from '../form-controls';
import { DespesaCardMobile } from '../line/despesa-card-mobile';
import { ExpenseLine } from '../line/expense-line';
import { answerOf } from '../look-up-rows';
import { ExpenseReport } from './expense-report';
import { costUnitOf } from './expense-report-payment';
import { injectConfirm } from '../inject-confirm';
import { advanceText, paymentRules, periodOf, stillApplies, type Period } from './report-rules';

const STEPS = ['despesas', 'pagamentoForm', 'adiantamentoForm', 'deslocacoes'] as const;
const ADVANCES = 'adiantamentoForm.adiantamentos';
const PERIOD = { start: 'pagamentoForm.dataInicio', end: 'pagamentoForm.dataFim' } as const;

/**
 * The open report as a form in steps: lines, payment, advances and displacements. The last step
 * submits it.
 */
@Component({
  selector: 'relatorio-form-mobile',
  imports: [
    DeslocacaoCardMobile,
    DespesaCardMobile,
    FieldRow,
    KelNgUiField,
    LoadState,
    KelNgUiStepper,
    MatButton,
    MatIcon,
    RecordCards,
    TryAgain,
  ],
  templateUrl: './relatorio-form-mobile.html',
  styleUrl: './relatorio-form-mobile.scss',
  host: { class: 'kel-lockable' },
})
export class RelatorioFormMobile extends FormBase<ExpenseReport> {
  readonly #auth = inject(AuthService);
  readonly #expenses = inject(ExpensesService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #lifetime = inject(DestroyRef);
  readonly #place = inject(ListPlace);
  readonly #confirm = injectConfirm();
  readonly #tellSave = injectTellSave();
  readonly #builtSteps = signal<StepperFormEntry[]>([]);

  readonly tipoPagamento = lastChosen(() => this.#control('pagamentoForm.tipoPagamento'), 'TYPE');
  readonly stepperIndex = signal(0);
  /** How many steps the user had reached before the form was rebuilt. */
  protected readonly finishedSteps = this.#expenses.getFurthestStep() + 1;
  readonly isLinear = signal(false);
  readonly stepperForms = computed(() =>
    this.#builtSteps().filter(
      ({ id }) =>
        this.rules().hasAdvancesAndDisplacements || id === 'despesas' || id === 'pagamentoForm',
    ),
  );
  stepperIdx = 0;
  /**
   * False while the confirmation dialog is open: otherwise the submit button could not get the
   * focus back from it.
   */
  protected readonly isSending = computed(() => this.submitting() && !this.isPreparing());

  protected readonly rules = computed(() => paymentRules(this.tipoPagamento(), this.#withIban()));
  protected readonly fields = {
    tipoPagamento: paymentTypeField('tipoPagamento', this.#expenses),
    cartaoCredito: {
      ...autoField<PaymentCard>('cartaoCredito', {
        code: 'ID',
        text: 'CARD_NR',
        scope: this.tipoPagamento,
        search: (text, id) => this.#expenses.getCartoesCredito(this.tipoPagamento(), text, id),
      }),
      showClearBtn: false,
    },
    dataInicio: dateField('dataInicio'),
    dataFim: dateField('dataFim', 'dataInicio'),
    divisao: divisionField('divisao', this.#expenses),
    centroCusto: costCentreField('centroCusto', this.#expenses),
    projeto: projectField('projeto', this.#expenses),
    adiantamentos: chipsField<AvailableAdvance>('adiantamentos', {
      code: 'ID',
      text: 'REFERENCE',
      show: advanceText,
      search: (text, id) => this.#expenses.getAdiantamentosAC(text, id, ''),
    }),
  };

  private readonly despesas = viewChild.required<TemplateRef<unknown>>('despesas');
  private readonly pagamentoForm = viewChild.required<TemplateRef<unknown>>('pagamentoForm');
  private readonly adiantamentoForm = viewChild.required<TemplateRef<unknown>>('adiantamentoForm');
  private readonly deslocacoes = viewChild.required<TemplateRef<unknown>>('deslocacoes');

  constructor() {
    super();
    this.viewName.set('FenwaExpensesRelatorioMobile');
    this.mode.set('insert');
    const setHeaderMobile = (report: ExpenseReport) =>
      this.#expenses.setHeaderMobile(report, this.#withIban());
    this.service.set({ setHeaderMobile });
    this.submitFn.set(operationOf(this.#expenses, 'setHeaderMobile'));
    // Once the lines show, returns to the place that the user left.
    const scrolling = afterRenderEffect(() => {
      if (!this.loaded() || !this.stepperForms().length) return;
      scrolling.destroy();
      this.#place.scrollBack(this.#placeName());
    });
    this.bringBackTyped(() => this.#expenses.setTypedValues(undefined));
  }

  /** No floating button: the stepper has its own buttons. */
  override configFab(): void {}

  override setConfigurations(): void {
    const hasDisplacements = this.#expenses.isVersionAct(REPORTS_VERSION);
    const isVisible = (key: string) => this.isVisible(key);
    const keys = STEPS.filter(
      (key) =>
        isVisible(key) &&
        hasFields(this.#control(key), isVisible) &&
        (key !== 'deslocacoes' || hasDisplacements),
    );
    this.#builtSteps.set(
      keys.map((key) => ({
        id: key,
        title: this.getLabel(key),
        group: this.#control(key),
        template: this[key](),
        optional: false,
        component: this,
      })),
    );
    this.isLinear.set(this.isVisible('linear'));
    super.setConfigurations();
  }

  override setFormDefaultValues(): void {
    const config = this.#expenses.getUserConfig();
    const { pagamentoForm: payment, despesas } = this.content();
    const { start, end } = periodOf(despesas);
    payment.nib ||= config?.nib ?? '';
    payment.iban ||= config?.iban ?? '';
    payment.swift ||= config?.bic_swift ?? '';
    payment.divisao ||= costUnitOf(config?.user_div);
    payment.centroCusto ||= costUnitOf(config?.user_cc);
    payment.dataInicio = start || payment.dataInicio;
    payment.dataFim = end || payment.dataFim;
    super.setFormDefaultValues();
  }

  override setInitialValueCheck(): void {
    // The open report is a stored record, although `ExpenseReport` has no `id` of its own.
    setStoredRecord(this.form(), () => true);
    const card = this.#control('pagamentoForm.cartaoCredito');
    // The payment card is an exception: the server stores it only when the report is submitted. So
    // the form may still select one for the user.
    startAnew(card);
    const [iban, bic] = ['iban', 'swift'].map((key) => this.#control(`pagamentoForm.${key}`));
    followAnswer(iban, () => accountOf(iban.value), bic);
    this.#restoreTyped();
    this.#applyPayment();
    changesOf(this.form(), this.tipoPagamento).subscribe(() => {
      this.#applyPayment();
      // A payment card belongs to one payment type, so a new type clears it.
      startAnew(card);
    });
    takeOnly(this, this.fields.cartaoCredito, card, () => this.rules().card, answerOf);
    const lastStep = Math.max(0, this.stepperForms().length - 1);
    this.stepperIndex.set(Math.min(this.#expenses.getStepIndex(), lastStep));
    this.form().valueChanges.subscribe(() => this.#keepTyped());
    super.setInitialValueCheck();
  }

  override needsChange(): boolean {
    return !this.#expenses.getCurrentHeaderSelected();
  }

  /**
   * The user can't complete a step that the organisation hides, so it doesn't prevent submission.
   */
  override unchecked(): readonly string[] {
    return STEPS.filter((step) => !this.isVisible(step));
  }

  override onSubmitSuccess(reply: ApiResponse): void {
    const { id } = this.content().pagamentoForm;
    if (this.#expenses.getCurrentHeaderSelected()?.pagamentoForm.id === id) {
      this.#expenses.setCurrentHeaderSelected(undefined);
      this.#expenses.setTypedValues(undefined);
      this.#expenses.setStepIndex(0);
    }
    this.loaded.set(false);
    super.onSubmitSuccess(reply);
  }

  override onSubmitError(): void {
    // If the session was lost, nothing can be read: the form waits until the user has signed in
    // again.
    if (!this.#auth.held()) this.#askForReload();
  }

  onSelectionChange({ selectedIndex }: StepperSelectionEvent): void {
    this.stepperIndex.set(selectedIndex);
    this.#expenses.setStepIndex(selectedIndex);
  }

  criarDespesa(): void {
    const { pagamentoForm } = this.#handOver();
    this.#expenses.setCurrentExpenseSelected(new ExpenseLine({}, pagamentoForm));
    void this.#router.navigate(['Despesa'], { relativeTo: this.#route });
  }

  criarDeslocacao(): void {
    const { pagamentoForm } = this.#handOver();
    this.#expenses.setCurrentDeslocacao(new ExpenseDisplacement({}, pagamentoForm));
    void this.#router.navigate(['Deslocacao'], { relativeTo: this.#route });
  }

  onEdit(opened: boolean): void {
    if (opened) this.#handOver();
  }

  onRemove(reply: ApiResponse): void {
    const result = toSaveResult(reply);
    // A refusal or a failure is in the message bar already.
    if (result.status > 0) this.httpService.handleSuccessMessage(reply.message);
    else if (result.unconfirmed) this.#tellSave(result);
    // The parent screen then creates this form anew.
    this.#place.leave(this.#placeName());
    this.#askForReload();
  }

  protected override prepareSending(): Promise<boolean> {
    const [title, message] = ['submeterRelatorioTitle', 'submeterRelatorioMsg'];
    return this.#confirm(this.labelText(title), this.labelText(message));
  }

  /**
   * An organisation pays by IBAN if its view has the key `iban`, even a hidden one. Otherwise it
   * pays by NIB.
   */
  #withIban(): boolean {
    return 'iban' in (this.formSpec()?.controls.view ?? {});
  }

  /** If the view lacks the key, gives a new control that no field shows. */
  #control(path: string): AbstractControl {
    return this.form().get(path) ?? new FormControl();
  }

  #applyPayment(): void {
    const { iban, nib, card, hasAdvancesAndDisplacements } = this.rules();
    for (const [key, on] of Object.entries({ iban, swift: iban, nib, cartaoCredito: card })) {
      switchControl(this.#control(`pagamentoForm.${key}`), on);
    }
    switchControl(this.#control(ADVANCES), hasAdvancesAndDisplacements);
  }

  #keepTyped(): void {
    const { pagamentoForm: payment, despesas } = this.content();
    const paths = [...Object.keys(payment).map((key) => `pagamentoForm.${key}`), ADVANCES];
    const typed = paths
      .map((path) => [path, this.#control(path)] as const)
      .filter(([, control]) => control.dirty)
      .map(([path, { value }]) => [path, Array.isArray(value) ? [...value] : value]);
    this.#expenses.setTypedValues({
      reportId: payment.id,
      values: Object.fromEntries(typed),
      period: periodOf(despesas),
    });
  }

  #restoreTyped(): void {
    const { pagamentoForm, despesas } = this.content();
    const { values, period } = this.#expenses.getTypedValues(pagamentoForm.id);
    const bounds = Object.keys(PERIOD) as (keyof Period)[];
    for (const [path, value] of Object.entries(values)) {
      const bound = bounds.find((key) => PERIOD[key] === path);
      if (bound && !stillApplies(bound, value, periodOf(despesas), period)) continue;
      setByUser(this.#control(path), value);
    }
  }

  /**
   * Remembers the place in the report, and passes the report to the line and displacement forms, with
   * the payment step's current values. The values go into a copy: in this form's own report, a typed
   * account would be sent even if the user then chose a payment type without one.
   */
  #handOver(): ExpenseReport {
    this.#place.leave(this.#placeName());
    const report = this.content();
    const typed = this.valueSetGet.getValues(this.form(), report);
    const seen = Object.assign(new ExpenseReport(), report, typed);
    // Without a payment type, the form for a new expense would show no fields.
    seen.pagamentoForm.tipoPagamento ||= report.pagamentoForm.tipoPagamento;
    this.#expenses.setCurrentHeaderSelected(seen);
    return seen;
  }

  #placeName(): string {
    return `report ${this.content().pagamentoForm.id}`;
  }

  #askForReload(): void {
    if (this.#lifetime.destroyed) return;
    this.loaded.set(false);
    this.submitted.emit(this.content());
  }
}
