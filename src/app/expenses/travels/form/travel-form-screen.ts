import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { viewChild, type OnDestroy, type OnInit, type TemplateRef } from '@angular/core';
import type { WritableSignal } from '@angular/core';
import { FormControl, type FormGroup } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ActivatedRoute, Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import type { ApiResponse } from '@core/http/api-response';
import { KelNgUiField } from '@framework/fields/field/field';
import { KelNgUiStepper } from '@framework/fields/stepper/stepper';
import type { StepperFormList } from '@framework/fields/stepper/stepper-form-entry';
import { KelNgUiFileUploadMobile } from '@framework/files/mobile/file-upload-mobile';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { operationOf } from '@framework/screens/bases/call-service';
import { FormBase } from '@framework/screens/bases/form-base';
import { ConfirmDialogComponent } from '@framework/screens/dialogs/confirm-dialog';
import type { DialogResult } from '@framework/screens/dialogs/dialog-data';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import { asText } from '@framework/values/texts';
import { LoadState } from '@framework/screens/load-state';
import {
  advanceTypeField,
  asksForAccount,
  takesNoAccount,
} from '../../advances/advance-type-field';
import { BackButton } from '../../back-button';
import { costCentreField, currencyField, projectField } from '../../common-fields';
import { ExpensesService } from '../../expenses-service';
import { injectWayBack } from '../../inject-way-back';
import { isValidIn, switchControl } from '../../form-controls';
import { TravelDisplacement } from '../travel-displacement';
import { TravelExpense } from '../travel-expense';
import { TravelForm } from '../travel-form';
import { TravelService } from '../travel-service';
import { DisplacementForm } from './displacement-form';
import { TravelDisplacementCard, TravelExpenseCard, type StepAction } from './step-cards';
import { TravelExpenseForm } from './travel-expense-form';

const STEPS = ['travel', 'displacements', 'expenses', 'advancement', 'anexos'] as const;
const ADVANCE_FIELDS = ['advType', 'value', 'coin'];
const BANK_FIELDS = ['iban', 'bicSwift'];
const QUESTION_ID = 'confirmServerChange';

type Step = (typeof STEPS)[number];
type Template = TemplateRef<unknown>;

/** Plans a new travel or changes an open one, in steps, and saves it whole. */
@Component({
  selector: 'app-viagens-form-mobile',
  imports: [
    BackButton,
    DisplacementForm,
    KelNgUiField,
    KelNgUiFileUploadMobile,
    LoadState,
    KelNgUiStepper,
    MatButton,
    MatIcon,
    TravelDisplacementCard,
    TravelExpenseCard,
    TravelExpenseForm,
  ],
  templateUrl: './travel-form-screen.html',
  styleUrls: ['../../form-page.scss', './travel-form-screen.scss'],
})
export class TravelFormScreen extends FormBase<TravelForm> implements OnInit, OnDestroy {
  readonly #expenses = inject(ExpensesService);
  readonly #travels = inject(TravelService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);

  readonly forms = signal<StepperFormList>([]);
  readonly isLinear = signal(false);
  stepperIdx = 0;

  // The dialogs keep these two lists. They are no part of the form, and join the record at a save.
  protected readonly displacements = signal<TravelDisplacement[]>([]);
  protected readonly expenses = signal<TravelExpense[]>([]);
  protected readonly shownStep = signal(0);
  protected readonly toComplete = ownTexts({
    pt: 'Para gravar, complete:',
    en: 'To save, complete:',
  });
  protected readonly fields = {
    costCenter: costCentreField('costCenter', this.#expenses),
    project: projectField('project', this.#expenses),
    advType: advanceTypeField(this.#expenses),
    coin: currencyField('coin', this.#expenses),
  };
  protected readonly showsAccount = computed(() =>
    asksForAccount(this.form().get('advancement.advType')?.value),
  );
  /** The titles of the steps that keep the travel from being saved. */
  protected readonly unfinished = computed(() =>
    this.forms()
      .filter(({ id }) => !this.#isComplete(id as Step))
      .map(({ title }) => title),
  );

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
    this.submitted.subscribe(injectWayBack());
    // The stepper asks each step's control, which has no value of its own to change.
    effect(() => {
      this.unfinished();
      untracked(() => this.forms().forEach(({ group }) => group.updateValueAndValidity()));
    });
  }

  override ngOnInit(): void {
    this.#colleagues.hideColabAutocompleteVisble();
    const config = this.#expenses.getUserConfig();
    if (!config) return this.goBack();

    const selected = this.#travels.getSelectedTravelForm();
    const content = selected?.id ? selected : new TravelForm();
    const { travel, advancement } = content;
    if (travel.costCenter === undefined && config.user_cc?.id) travel.costCenter = config.user_cc;
    advancement.iban ||= asText(config.iban);
    advancement.bicSwift ||= asText(config.bic_swift);
    if (config.user_currency?.id) advancement.coin ||= config.user_currency;

    this.content.set(content);
    this.id.set(content.id);
    this.mode.set(content.id ? 'edit' : 'insert');
    super.ngOnInit();
  }

  ngOnDestroy(): void {
    this.#travels.setCloseExpTravelTrue(false);
    this.#travels.setSelectedTravelForm(undefined);
  }

  override afterGetView(): void {
    // The blank row of a hidden step stays and is sent: the user has no way to add another.
    const rowsOf = <T extends { isBlank(): boolean }>(step: Step, rows: T[]) =>
      rows.filter((row) => !row.isBlank() || !this.isVisible(step));
    this.displacements.set(rowsOf('displacements', this.content().displacements));
    this.expenses.set(rowsOf('expenses', this.content().expenses));
    this.forms.set(
      STEPS.filter((step) => this.isVisible(step)).map((step) => ({
        id: step,
        title: this.getLabel(step),
        group: new FormControl(null, () => (this.#isComplete(step) ? null : { incomplete: true })),
        template: this[`${step}Step`](),
        component: this,
      })),
    );
    this.isLinear.set(this.isVisible('linear'));
    super.afterGetView();
  }

  override setInitialValueCheck(): void {
    const { controls } = this.form().get('advancement') as FormGroup;
    controls['advType'].valueChanges.subscribe((type) => {
      for (const key of BANK_FIELDS) {
        switchControl(controls[key], !takesNoAccount(type), this.formSpec(), key);
      }
    });
    super.setInitialValueCheck();
  }

  // The stepper has buttons of its own.
  override configFab(): void {}

  override isFormValid(): boolean {
    return !this.unfinished().length && !this.submitting();
  }

  override getFormValues(): void {
    super.getFormValues();
    Object.assign(this.content(), {
      displacements: this.displacements(),
      expenses: this.expenses(),
    });
  }

  /** Both buttons save. Only "confirm" also closes the travel, which sends it for approval. */
  override async submit(): Promise<void> {
    if (this.submitting() || this.dialog.isOpen(QUESTION_ID)) return;
    const data = {
      title: this.getLabel('submeterViagemTitle'),
      message: this.getLabel('submeterViagemMsg'),
    };
    const question = this.dialog.open<unknown, DialogResult>(ConfirmDialogComponent, {
      id: QUESTION_ID,
      data,
    });
    const answer = await firstValueFrom(question.afterClosed());
    // Escape closes it without an answer, and so does leaving the screen or being signed out.
    if (!answer) return;
    this.#travels.setCloseExpTravelTrue(answer.status === 1);
    await super.submit();
  }

  override onSubmitSuccess(reply: ApiResponse): void {
    const text = this.getLabel('submitSuccessMsg');
    super.onSubmitSuccess(text ? { ...reply, message: [text] } : reply);
  }

  readonly toggleAction = (action: StepAction, _row: unknown, index: number): void => {
    if (action === 'EDITARDESLOCACAO') this.dialogDeslocacao(this.displacements()[index], index);
    else if (action === 'EDITARDESPESA') this.dialogDespesa(this.expenses()[index], index);
    else if (action === 'REMOVERDESLOCACAO') this.#replace(this.displacements, index);
    else this.#replace(this.expenses, index);
  };

  dialogDeslocacao(row?: TravelDisplacement, index?: number): void {
    const content = row ?? new TravelDisplacement();
    this.#openRow(this.displacementDialog(), this.displacements, content, index);
  }

  dialogDespesa(row?: TravelExpense, index?: number): void {
    this.#openRow(this.expenseDialog(), this.expenses, row ?? new TravelExpense(), index);
  }

  goBack(): void {
    void this.#router.navigate(['../'], { relativeTo: this.#route });
  }

  #isComplete(step: Step): boolean {
    if (step === 'displacements' || step === 'expenses') return this[step]().length > 0;
    const control = this.form().get(step === 'anexos' ? 'upload' : step);
    if (step !== 'advancement') return !control?.invalid;
    return isValidIn(control, [...ADVANCE_FIELDS, ...(this.showsAccount() ? BANK_FIELDS : [])]);
  }

  /** Without an index the row is a new one. */
  #openRow<T extends { id: string }>(
    template: Template,
    list: WritableSignal<T[]>,
    content: T,
    index?: number,
  ): void {
    const mode = index === undefined ? 'insert' : 'edit';
    const data = { mode, content, id: content.id, template, viewConfig: this.viewConfig() };
    this.dialog
      .open<unknown, T>(GenericFormDialogComponent, { width: '600px', data })
      .afterClosed()
      .subscribe((row) => {
        if (row) this.#replace(list, index ?? list().length, row);
        this.dialog.closeAll();
      });
  }

  #replace<T>(list: WritableSignal<T[]>, index: number, ...rows: T[]): void {
    list.update((former) => [...former.slice(0, index), ...rows, ...former.slice(index + 1)]);
    this.form().markAsDirty();
  }
}
