import { Component, computed, inject, signal } from '@angular/core';
import { viewChild, type OnDestroy, type OnInit, type TemplateRef } from '@angular/core';
import { FormControl, Validators, type FormGroup } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { firstValueFrom, startWith } from 'rxjs';
import type { ApiResponse } from '@core/http/api-response';
import { setByUser } from '@framework/fields/control-binding';
import { KelNgUiField } from '@framework/fields/field/field';
import { KelNgUiStepper } from '@framework/fields/stepper/stepper';
import type { StepperFormList } from '@framework/fields/stepper/stepper-form-entry';
import { KelNgUiFileUploadMobile } from '@framework/files/mobile/file-upload-mobile';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { accountOf, followAnswer } from '@framework/records/follow-answer';
import { operationOf } from '@framework/screens/bases/call-service';
import { FormBase } from '@framework/screens/bases/form-base';
import { ConfirmDialogComponent } from '@framework/screens/dialogs/confirm-dialog';
import type { DialogResult } from '@framework/screens/dialogs/dialog-data';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import { injectGoBack, injectGoBackAfterSave } from '@framework/screens/inject-go-back';
import { LoadState } from '@framework/screens/load-state';
import { TryAgain } from '@framework/screens/try-again';
import { cloneOf } from '@framework/values/clone-of';
import { asText } from '@framework/values/texts';
import { FieldRow } from '@framework/view-config/field-row';
import { switchControl } from '@framework/view-config/switched-fields';
import { advanceTypeField, asksForAccount } from '../../advances/advance-type-field';
import { BackButton } from '../../back-button';
import { costCentreField, currencyField, projectField } from '../../common-fields';
import { ExpensesService } from '../../expenses-service';
import { hasFields, takeOnly } from '../../form-controls';
import { TravelDisplacement } from '../travel-displacement';
import { TravelExpense } from '../travel-expense';
import { TravelForm } from '../travel-form';
import { TravelService } from '../travel-service';
import { DisplacementForm } from './displacement-form';
import { TravelDisplacementCard, TravelExpenseCard, type StepAction } from './step-cards';
import { TravelExpenseForm } from './travel-expense-form';

const STEPS = ['travel', 'displacements', 'expenses', 'advancement', 'anexos'] as const;
const ROWS = ['displacements', 'expenses'] as const;
const ADVANCE_FIELDS = ['advType', 'value', 'coin'];
const BANK_FIELDS = ['iban', 'bicSwift'];

const keyOf = (step: string) => (step === 'anexos' ? 'upload' : step);

type Template = TemplateRef<unknown>;

/** Plans a new travel or changes an open one, in steps, and saves it whole. */
@Component({
  selector: 'app-viagens-form-mobile',
  imports: [
    BackButton,
    DisplacementForm,
    FieldRow,
    KelNgUiField,
    KelNgUiFileUploadMobile,
    LoadState,
    KelNgUiStepper,
    MatButton,
    MatIcon,
    TravelDisplacementCard,
    TravelExpenseCard,
    TravelExpenseForm,
    TryAgain,
  ],
  templateUrl: './travel-form-screen.html',
  styleUrls: ['../../form-page.scss', './travel-form-screen.scss'],
})
export class TravelFormScreen extends FormBase<TravelForm> implements OnInit, OnDestroy {
  readonly #expenses = inject(ExpensesService);
  readonly #travels = inject(TravelService);
  readonly #colleagues = inject(KelColaboradorService);

  readonly goBack = injectGoBack();
  readonly forms = signal<StepperFormList>([]);
  readonly isLinear = signal(false);
  stepperIdx = 0;

  /**
   * False while the confirmation dialog is open: the form must show behind it, and the button that
   * opened it gets the focus back.
   */
  protected readonly isSending = computed(() => this.submitting() && !this.isPreparing());
  protected readonly fields = {
    costCenter: costCentreField('costCenter', this.#expenses),
    project: projectField('project', this.#expenses),
    advType: advanceTypeField(this.#expenses),
    coin: currencyField('coin', this.#expenses),
  };
  protected readonly showsAccount = computed(() =>
    asksForAccount(this.form().get('advancement.advType')?.value),
  );

  /** Without an amount, the travel would ask for no advance, whatever type the user selects. */
  protected readonly needsAmount = computed(() => {
    const type = this.form().get('advancement.advType');
    return this.isRequired('value') || !!(type?.dirty && type.value);
  });

  private readonly travelStep = viewChild.required<Template>('travelStep');
  private readonly displacementsStep = viewChild.required<Template>('displacementsStep');
  private readonly expensesStep = viewChild.required<Template>('expensesStep');
  private readonly advancementStep = viewChild.required<Template>('advancementStep');
  private readonly anexosStep = viewChild.required<Template>('anexosStep');
  private readonly displacementDialog = viewChild.required<Template>('displacementDialog');
  private readonly expenseDialog = viewChild.required<Template>('expenseDialog');

  constructor() {
    super();
    this.viewName.set('FenwaExpensesViagensFormMobile');
    this.service.set(this.#travels);
    this.submitFn.set(operationOf(this.#travels, 'setTravel'));
    this.submitted.subscribe(injectGoBackAfterSave());
  }

  override ngOnInit(): void {
    this.#colleagues.hideColabAutocompleteVisble();
    const config = this.#expenses.getUserConfig();
    if (!config) return this.goBack();

    const selected = this.#travels.getSelectedTravelForm();
    const content = selected?.id ? selected : new TravelForm();
    const { travel, advancement } = content;
    if (travel.costCenter === undefined && config.user_cc?.id) travel.costCenter = config.user_cc;
    // In a stored advance, an empty account is the user's choice: only a new advance gets the
    // default.
    if (!advancement.id) {
      advancement.iban ||= asText(config.iban);
      advancement.bicSwift ||= asText(config.bic_swift);
      if (config.user_currency?.id) advancement.coin ||= config.user_currency;
    }

    this.content.set(content);
    this.id.set(content.id);
    this.mode.set(content.id ? 'edit' : 'insert');
    super.ngOnInit();
  }

  ngOnDestroy(): void {
    this.#travels.setCloseExpTravelTrue(false);
    this.#travels.setSelectedTravelForm(undefined);
  }

  override setInitialValueCheck(): void {
    const form = this.form();
    for (const step of ROWS) {
      // The user can't add a row to a step that the organisation hides, so its blank row is sent.
      const rows = this.content()[step].filter((row) => !row.isBlank() || !this.isVisible(step));
      form.setControl(step, new FormControl(rows, Validators.required));
    }
    const isVisible = (key: string) => this.isVisible(key);
    const steps = STEPS.filter(
      (step) => [step, keyOf(step)].every(isVisible) && hasFields(form.get(keyOf(step)), isVisible),
    );
    this.forms.set(
      steps.map((step) => ({
        id: step,
        title: this.getLabel(step),
        group: form.get(keyOf(step)) ?? new FormControl(),
        template: this[`${step}Step`](),
        component: this,
      })),
    );
    this.isLinear.set(this.isVisible('linear'));
    super.setInitialValueCheck();
    this.#followAdvanceType(form.get('advancement') as FormGroup);
  }

  // No floating button: the stepper has its own buttons.
  override configFab(): void {}

  override needsChange(): boolean {
    return false;
  }

  /** The user can't complete a step that the organisation hides, so it doesn't prevent saving. */
  override unchecked(): readonly string[] {
    return STEPS.filter((step) => !this.isVisible(step)).map(keyOf);
  }

  /**
   * Both buttons of the dialog save the travel. "Confirm" also closes the travel, which sends it
   * for approval.
   */
  protected override async prepareSending(): Promise<boolean> {
    const data = {
      title: this.getLabel('submeterViagemTitle'),
      message: this.getLabel('submeterViagemMsg'),
    };
    const question = this.dialog.open<unknown, DialogResult>(ConfirmDialogComponent, {
      id: 'confirmServerChange',
      data,
    });
    const answer = await firstValueFrom(question.afterClosed());
    // Escape closes the question unanswered, and so does leaving the screen or being signed out.
    if (answer) this.#travels.setCloseExpTravelTrue(answer.status === 1);
    return !!answer;
  }

  override onSubmitSuccess(reply: ApiResponse): void {
    const text = this.getLabel('submitSuccessMsg');
    super.onSubmitSuccess(text ? { ...reply, message: [text] } : reply);
  }

  readonly toggleAction = (action: StepAction, row: unknown, index: number): void => {
    if (action === 'EDITARDESLOCACAO') this.dialogDeslocacao(row as TravelDisplacement, index);
    else if (action === 'EDITARDESPESA') this.dialogDespesa(row as TravelExpense, index);
    else this.#replace(action === 'REMOVERDESPESA' ? 'expenses' : 'displacements', index);
  };

  dialogDeslocacao(row = new TravelDisplacement(), index?: number): void {
    this.#openRow(this.displacementDialog(), 'displacements', row, index);
  }

  dialogDespesa(row = new TravelExpense(), index?: number): void {
    this.#openRow(this.expenseDialog(), 'expenses', row, index);
  }

  #followAdvanceType({ controls }: FormGroup): void {
    const { advType, value, iban, bicSwift } = controls;
    followAnswer(iban, () => accountOf(iban.value), bicSwift);
    // A travel without an amount asks for no advance.
    const isAmount = () => !!asText(value.value);
    followAnswer(value, isAmount, advType);
    takeOnly(this, this.fields.advType, advType, isAmount);
    // Switch off the fields that don't show, so that their stored values are sent. That includes
    // fields that an organisation's view adds to this step.
    advType.valueChanges.pipe(startWith(advType.value)).subscribe((type) => {
      const shown = [...ADVANCE_FIELDS, ...(asksForAccount(type) ? BANK_FIELDS : [])];
      for (const [key, control] of Object.entries(controls)) {
        if (control !== advType) switchControl(control, shown.includes(key), { emitEvent: false });
      }
    });
  }

  /** Without an index the row is a new one. */
  #openRow(
    template: Template,
    step: (typeof ROWS)[number],
    row: TravelDisplacement | TravelExpense,
    index?: number,
  ): void {
    const mode = index === undefined ? 'insert' : 'edit';
    const content = cloneOf(row);
    const data = { mode, content, id: row.id, template, viewConfig: this.viewConfig() };
    this.dialog
      .open<unknown, typeof row>(GenericFormDialogComponent, { width: '600px', data })
      .afterClosed()
      .subscribe((changed) => {
        if (changed) this.#replace(step, index, changed);
        this.dialog.closeAll();
      });
  }

  /**
   * Replaces the row at `index` by `rows`, or appends them if there is no index. Without `rows`,
   * removes it.
   */
  #replace(step: (typeof ROWS)[number], index = Infinity, ...rows: object[]): void {
    const list = this.form().controls[step];
    const former = list.value as object[];
    setByUser(list, [...former.slice(0, index), ...rows, ...former.slice(index + 1)]);
  }
}
