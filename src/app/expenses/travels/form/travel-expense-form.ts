import { Component, computed, inject, input } from '@angular/core';
import type { AbstractControl, FormGroup } from '@angular/forms';
import { tap } from 'rxjs';
import { KelNgUiField } from '@framework/fields/field/field';
import { autoField, dateField } from '@framework/fields/field/field-records';
import { startAnewWith } from '@framework/records/follow-answer';
import { RecordScreen } from '@framework/records/record-screen';
import { FormBase } from '@framework/screens/bases/form-base';
import { fieldOf } from '@framework/values/field-of';
import { TryAgain } from '@framework/screens/try-again';
import { asText } from '@framework/values/texts';
import type { FormSpec } from '@framework/view-config/form-spec';
import { propose } from '@framework/view-config/proposals';
import { isLocked } from '@framework/view-config/switched-fields';
import { colleaguesField, currencyField } from '../../common-fields';
import { ExpensesService } from '../../expenses-service';
import { chosen, takeOnly } from '../../form-controls';
import { answerOf } from '../../look-up-rows';
import { CompanyLookupService } from '../company-lookup-service';
import type { TravelExpense } from '../travel-expense';
import type { Company, TravelContextItem } from '../travel-part-rows';
import { TravelService } from '../travel-service';
import { CompanyAutocomplete } from './company-autocomplete';

/**
 * Adds or changes one planned expense. The form only returns the expense: it's saved with the whole
 * travel.
 */
@Component({
  selector: 'viagens-despesas-form-mobile',
  imports: [CompanyAutocomplete, KelNgUiField, RecordScreen, TryAgain],
  templateUrl: './travel-expense-form.html',
})
export class TravelExpenseForm extends FormBase<TravelExpense> {
  /** The parent form. It may pass the form group of this expense as `controller`. */
  readonly context = input<object>();
  readonly controller = input<FormGroup>();
  /** The suffix of the fields' ids. */
  readonly idx = input<number>();

  readonly #expenses = inject(ExpensesService);
  readonly #travels = inject(TravelService);
  readonly #companies = inject(CompanyLookupService);
  readonly #type = computed<unknown>(() => this.form().get('tipo')?.value);

  protected readonly fields = {
    tipo: autoField<TravelContextItem>('tipo', {
      code: 'id',
      text: 'description',
      read: () => {
        const line = this.content();
        return this.#travels
          .getTravelContextItems(line, line.tipo?.description, line.tipo?.CTXT_ID)
          .pipe(tap((types) => this.#completeType(types)));
      },
    }),
    data: dateField('data'),
    dataBuy: dateField('dataBuy'),
    expMoeda: currencyField('expMoeda', this.#expenses),
    expCambio: { name: 'expCambio', type: 'number' } as const,
    expNumFatura: { name: 'expNumFatura', type: 'text' } as const,
    expNif: { name: 'expNif', type: 'text', isCode: true } as const,
    expObs: { name: 'expObs', type: 'textarea' } as const,
    expColaboradores: colleaguesField('expColaboradores', this.#expenses, () =>
      asText(fieldOf(this.#type(), 'id')),
    ),
  };

  constructor() {
    super();
    this.viewName.set('FenwaExpTravelExpFormMobile');
    this.service.set(this.#expenses);
    this.mode.set('add');
  }

  override configFab(): void {
    if (!this.context()) super.configFab();
  }

  temConvidados(): boolean {
    return fieldOf(this.#type(), 'add_employees') === 'S';
  }

  override unchecked(): readonly string[] {
    return this.temConvidados() ? [] : ['expColaboradores'];
  }

  override setInitialValueCheck(): void {
    super.setInitialValueCheck();
    const { tipo, expMoeda, expCambio } = this.form().controls;
    takeOnly(this, this.fields.tipo, tipo, () => true, answerOf);
    for (const name of ['expSiglaeInvoice', 'expSiglaeImput']) {
      const search = () => this.#companies.getEmpresas();
      const field = autoField<Company>(name, { code: 'ID', text: 'DESCRIPTION', search });
      const read = this.isRequired(name) ? answerOf : undefined;
      takeOnly(this, field, this.form().controls[name], () => true, read);
    }
    const { expMoeda: stored, expCambio: rate } = this.content();
    if (!expMoeda || !expCambio) return;
    // A new currency needs a new rate. But a rate that the user typed before choosing any currency
    // stays.
    const currency = () => chosen(expMoeda, 'id');
    let former = currency();
    startAnewWith(expMoeda, currency, expCambio, () => {
      const typed: unknown = !former && !isLocked(expCambio) && expCambio.value;
      former = currency();
      return typed || (former === asText(stored?.id) ? rate : '');
    });
    if (isLocked(expCambio)) this.#askForRate(expMoeda, expCambio, asText(stored?.id));
  }

  override getFormValues(): void {
    super.getFormValues();
    // Colleagues who were chosen for another type must not be saved.
    if (!this.temConvidados()) this.content().expColaboradores = [];
  }

  override async submit(): Promise<void> {
    // The form isn't valid while a look-up field that was just left is looking up its text.
    if (!this.isFormValid()) return;
    this.getFormValues();
    const dialogRef = this.dialogRef();
    if (dialogRef) dialogRef.close(this.content());
    else this.submitted.emit(this.content());
  }

  protected override buildForm(spec: FormSpec): FormGroup {
    const given = this.context() && this.controller();
    return given && Object.keys(given.controls).length ? given : super.buildForm(spec);
  }

  /**
   * Reads the exchange rate of a new currency, since the user can't fill in the locked field. The
   * employee's own currency needs none.
   */
  #askForRate(currency: AbstractControl, rate: AbstractControl, stored: string): void {
    const own = asText(this.#expenses.getUserConfig()?.user_currency?.id);
    this.reads.follow(this.form(), {
      owner: rate,
      target: rate,
      name: this.labelText('expCambio'),
      about: () => ![own, stored].includes(chosen(currency, 'id')) && chosen(currency, 'id'),
      read: (id) => this.#expenses.getCambio(this.content().headerId, id),
      use: (value) => {
        this.content().serverExchangeRates.push(value);
        propose(rate, value);
      },
    });
  }

  /**
   * Replaces a stored type, which has no flags, by the full one: its flags decide whether the form
   * asks for colleagues.
   */
  #completeType(types: TravelContextItem[]): void {
    const type = this.form().controls['tipo'];
    const whole = types.find(({ id }) => asText(id) === chosen(type, 'id'));
    if (!whole) return;
    // With an event of the control, the field would drop a text that the user has just typed. Only
    // the form must learn of the change.
    type.setValue(whole, { emitEvent: false });
    this.form().updateValueAndValidity();
  }

  protected idOf(name: string): string {
    return name + (this.idx() ?? '');
  }
}
