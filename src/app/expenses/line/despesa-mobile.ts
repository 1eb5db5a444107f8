import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, ElementRef, inject, signal, viewChild } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { Router } from '@angular/router';
import { firstValueFrom, map, tap } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { ReadFailure } from '@core/http/read-failure';
import { setByUser } from '@framework/fields/control-binding';
import { KelNgUiField } from '@framework/fields/field/field';
import type { FieldConfig } from '@framework/fields/field/field-config';
import { autoField, dateField } from '@framework/fields/field/field-records';
import { KelNgUiFileUploadMobile } from '@framework/files/mobile/file-upload-mobile';
import { KelNgUiQrScanner } from '@framework/files/qr-scanner/qr-scanner';
import { KelNgUtilService } from '@framework/files/util-service';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { followNewStart, followStart, startAnewWith } from '@framework/records/follow-answer';
import { RecordSaveState } from '@framework/records/record-save-state';
import { RecordScreen } from '@framework/records/record-screen';
import { operationOf } from '@framework/screens/bases/call-service';
import { FormBase } from '@framework/screens/bases/form-base';
import { readAmount, withPoint } from '@framework/values/money';
import { asText } from '@framework/values/texts';
import { decimalSign, shownNumber } from '@framework/values/typed-number';
import { propose, startAnew } from '@framework/view-config/proposals';
import { switchControl } from '@framework/view-config/switched-fields';
import type { ViewConfig } from '@framework/view-config/view-config';
import { injectGoBack, injectGoBackAfterSave } from '@framework/screens/inject-go-back';
import { LoadState } from '@framework/screens/load-state';
import { TryAgain } from '@framework/screens/try-again';
import { BackButton } from '../back-button';
import {
  colleaguesField,
  costCentreField,
  currencyField,
  divisionField,
  paymentTypeField,
  projectField,
} from '../common-fields';
import type {
  Currency,
  ExpenseContext,
  ExpenseItemType,
  Itinerary,
  PaymentTypeRow,
} from '../expense-rows';
import { ExpensesService } from '../expenses-service';
import { changesOf, chosenRow, lastChosen, proposeOnly, takeOnly } from '../form-controls';
import { answerOf } from '../look-up-rows';
import { costUnitOf, type ExpenseReportPayment } from '../report/expense-report-payment';
import { favoriteId, type ExpenseFavorite } from './expense-favorites-service';
import { ExpenseLine } from './expense-line';
import { FavoritosChips } from './favoritos-chips';
import { readInvoiceCode } from './invoice-code';
import { DETAILS, lineRules, type LineField } from './line-rules';
import { PlateChoice } from './plate-choice';

/** Look-up fields. The options of each depend on the choice in the one before it. */
const KIND_FIELDS = ['tipoPagamento', 'contexto', 'tipo'] as const;

/**
 * Adds or changes one expense. If there is no open report yet, it also asks for the payment type
 * and the division.
 */
@Component({
  selector: 'despesa-mobile',
  imports: [
    BackButton,
    FavoritosChips,
    KelNgUiField,
    KelNgUiFileUploadMobile,
    LoadState,
    KelNgUiQrScanner,
    NgTemplateOutlet,
    RecordSaveState,
    RecordScreen,
    TryAgain,
  ],
  templateUrl: './despesa-mobile.html',
  styleUrl: './despesa-mobile.scss',
})
export class DespesaMobile extends FormBase<ExpenseLine> {
  readonly #expenses = inject(ExpensesService);
  readonly #files = inject(KelNgUtilService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #toolbar = inject(ToolbarService);
  readonly #router = inject(Router);
  readonly #decimalSign = decimalSign(inject(ConfigService));

  readonly #payment = this.#choice<PaymentTypeRow>('tipoPagamento');
  readonly #context = this.#choice<ExpenseContext>('contexto');
  readonly #type = this.#choice<ExpenseItemType>('tipo');
  readonly #itinerary = this.#choice<Itinerary>('itinerario');
  readonly #moeda = this.#choice<Currency>('moeda');
  /**
   * The full expense type, read from the server if a favourite or a stored line has only its id and
   * name.
   */
  readonly #namedType = signal<Partial<ExpenseItemType>>({});
  /**
   * The exchange rate of each currency that was chosen in this form, by id. The employee's own
   * currency has none.
   */
  readonly #rates = new Map<string, string>();

  relatorio?: ExpenseReportPayment;
  readonly tipoPagamento = computed(() =>
    asText((this.relatorio?.tipoPagamento ?? this.#payment()).TYPE),
  );
  readonly tipoDesp = computed(() => asText(this.#context().TP_EXPENSE));
  readonly ctxtId = computed(() => asText(this.#context().CTXT_ID));
  readonly itmId = computed(() => asText(this.#type().ID));
  readonly plateLength = 8;
  readonly goBack = injectGoBack();
  readonly showAddMatricula = computed(() => this.plate.isTyped(this.plateLength));
  /** The elements that the QR scanner hides, so that the camera's picture is visible. */
  readonly elementsRef = computed(() => [this.page()].filter((element) => !!element));

  protected readonly rules = computed(() => {
    const named = this.#namedType();
    const config = this.#expenses.getUserConfig();
    return lineRules({
      paymentType: this.tipoPagamento(),
      hasContext: !!this.ctxtId(),
      kind: this.tipoDesp(),
      type: asText(named.ID) === this.itmId() ? named : this.#type(),
      hasReport: !!this.relatorio,
      isForeign: asText(this.#moeda().id) !== asText(config?.user_currency?.id),
      asksReasonExceeded: config?.show_reason_exceeded === 'Y',
    });
  });
  /** The currency of the price; "" if the form asks for no price. */
  readonly #currency = computed(() => (this.rules().shown.cambio ? asText(this.#moeda().id) : ''));
  /**
   * The distance of the chosen itinerary. If that's the one that the line was stored with, the
   * stored distance counts.
   */
  readonly #distance = computed(() => {
    const { ID, KMS } = this.#itinerary();
    const { itinerario, quantidadeKm } = this.content();
    return asText(ID) === asText(itinerario?.ID) ? quantidadeKm : withPoint(KMS);
  });
  protected readonly distanceText = computed(
    () => shownNumber(this.#distance(), this.#decimalSign) || '0',
  );
  protected readonly hasDetails = computed(() => {
    const { motivo, matricula, quantidadeKm, itinerario } = this.rules().shown;
    return motivo || matricula || quantidadeKm || itinerario;
  });
  protected readonly canUpload = computed(
    () => this.control('upload').enabled && this.tipoPagamento() !== 'A',
  );
  /** The server can replace a stored receipt, but not remove it. */
  protected readonly canRemove = computed(
    () => this.canUpload() && this.isVisible('remove') && !Number(this.content().doc_length),
  );
  protected readonly heldFavourite = computed(() => favoriteId(this.ctxtId(), this.itmId()));
  protected readonly addPlate = computed(() => ({
    label: this.getLabel('addMatricula'),
    icon: 'add',
    disabled: !(this.showAddMatricula() && this.rules().takesTypedPlate),
    event: () => this.updMatricula(),
  }));
  protected readonly plate: PlateChoice = new PlateChoice(
    this.#expenses,
    () => this.control('matricula'),
    () => this.rules().takesTypedPlate,
  );
  protected readonly fields: Partial<Record<LineField, FieldConfig>> = {
    tipoPagamento: paymentTypeField('tipoPagamento', this.#expenses),
    contexto: autoField<ExpenseContext>('contexto', {
      code: 'CTXT_ID',
      text: 'DESCRIPTION',
      scope: this.tipoPagamento,
      search: (text, id) =>
        this.#expenses
          .getContexto(text, id, this.tipoPagamento())
          .pipe(map((rows) => rows.filter(({ TP_EXPENSE }) => TP_EXPENSE !== 'AD'))),
    }),
    tipo: autoField<ExpenseItemType>('tipo', {
      code: 'ID',
      text: 'DESCRIPTION',
      scope: this.ctxtId,
      search: (text, id) => {
        const contextId = this.ctxtId();
        const offer = (rows: ExpenseItemType[]) =>
          contextId === this.ctxtId() && proposeOnly(this.control('tipo'), rows);
        return this.#searchTypes(text, id).pipe(tap(offer));
      },
    }),
    data: dateField('data'),
    dataInicio: dateField('dataInicio'),
    dataFim: dateField('dataFim', 'dataInicio'),
    dataBuy: dateField('dataBuy'),
    matricula: this.plate.field,
    nif: { name: 'nif', type: 'text', isCode: true },
    moeda: currencyField('moeda', this.#expenses),
    itinerario: autoField<Itinerary>('itinerario', {
      code: 'ID',
      text: 'VALUE',
      search: (text, id) => this.#expenses.getItinerariosAc(text, id),
    }),
    colaboradores: colleaguesField('colaboradores', this.#expenses, this.itmId),
    divisao: divisionField('divisao', this.#expenses),
    centroCusto: costCentreField('centroCusto', this.#expenses),
    projeto: projectField('projeto', this.#expenses),
    motivoValorExcedido: {
      name: 'motivoValorExcedido',
      type: 'domainSelect',
      domainName: 'PAY_EXP_REASON_EXCEEDED',
      forceFirst: false,
      allOption: false,
    },
  };

  protected readonly kindFields = KIND_FIELDS;
  protected readonly details = DETAILS.map(([key, width, type]) => ({
    key,
    width,
    field: type ? { name: key, type } : this.fields[key],
  }));

  private readonly page = viewChild<ElementRef<HTMLElement>>('page');

  constructor() {
    super();
    this.viewName.set('FenwaExpensesDespesasMobile');
    this.mode.set('insert');
    this.service.set(this.#expenses);
    this.submitFn.set(operationOf(this.#expenses, 'setExpenseMobile'));
    this.submitted.subscribe(injectGoBackAfterSave());
  }

  override ngOnInit(): void {
    this.#colleagues.hideColabAutocompleteVisble();
    if (!this.#expenses.getUserConfig()) return this.goBack();
    const payment = this.#expenses.getCurrentHeaderSelected()?.pagamentoForm;
    this.relatorio = payment?.id ? payment : undefined;
    const line = this.#expenses.getCurrentExpenseSelected();
    const isStored = line?.id && line.headerId === this.relatorio?.id;
    this.content.set(isStored ? line : this.#newLine());
    this.id.set(this.content().id);
    super.ngOnInit();
  }

  override async getViewConfig(): Promise<ViewConfig | undefined> {
    const [view] = await Promise.all([super.getViewConfig(), this.#fetchReceipt()]);
    return view;
  }

  override setConfigurations(): void {
    this.#toolbar.setHeaderLocation({
      order: 2,
      name: this.labelText('Titulo'),
      route: this.#router.url,
    });
    super.setConfigurations();
  }

  override setFormDefaultValues(): void {
    const line = this.content();
    const asDefault = (date: unknown) => this.dateService.formatDate(date, 'YYYYMMDD');
    if (!line.dataInicio && this.relatorio?.dataInicio) {
      line.data = line.dataInicio = asDefault(this.relatorio.dataInicio);
    }
    line.dataFim ||= asDefault(this.relatorio?.dataFim);
    // The field shows a stored code only if it's wrapped as a domain value.
    const reason = line.motivoValorExcedido;
    if (reason && typeof reason === 'string') line.motivoValorExcedido = { value: reason };
    super.setFormDefaultValues();
  }

  override setInitialValueCheck(): void {
    const { moeda, cambio } = this.content();
    const form = this.form();
    // `ExpenseLine` puts the server's `amount` into both the quantity and the kilometres: keep only
    // the one that this kind of expense uses.
    if (this.tipoDesp() !== 'DG') form.patchValue({ quantidade: '', valor: '' });
    if (this.tipoDesp() !== 'KM') form.patchValue({ quantidadeKm: '' });
    this.#rates.set(asText(this.#expenses.getUserConfig()?.user_currency?.id), '');
    if (cambio) this.#rates.set(asText(moeda?.id), cambio);
    this.control('cambio').valueChanges.subscribe(
      (rate) => rate && this.#rates.set(this.#currency(), asText(rate)),
    );
    this.plate.start(this.plateLength);
    this.#followCurrency();

    const lastType = lastChosen(() => this.control('tipo'), 'ID');
    startAnewWith(form, this.tipoPagamento, this.control('contexto'));
    startAnewWith(form, this.ctxtId, this.control('tipo'));
    startAnewWith(form, this.ctxtId, this.control('colaboradores'), () => []);
    startAnewWith(form, lastType, this.control('matricula'));
    const follow = this.isEditMode() ? followStart : followNewStart;
    follow(this.control('dataInicio'), this.control('dataFim'));
    changesOf(form, this.#currency).subscribe(() => this.#followCurrency());
    for (const key of [...KIND_FIELDS, 'itinerario'] as const) {
      const isShown = () => this.rules().shown[key];
      takeOnly(this, this.fields[key]!, this.control(key), isShown, answerOf);
    }
    this.#askForRules();
    this.#askForRate();
    super.setInitialValueCheck();
  }

  /** Hidden fields don't prevent saving. They keep their values, in case they show again. */
  override unchecked(): readonly string[] {
    const { checked, shown } = this.rules();
    const counts: string[] = [...checked];
    if (shown.matricula && this.plate.isTyped(0)) counts.push('matricula');
    return Object.keys(this.form().controls).filter((key) => !counts.includes(key));
  }

  /**
   * Hidden fields keep their stored values if the type of expense hasn't changed. Otherwise only
   * the date and the division do, and the others get the values of a new line.
   */
  override getFormValues(): void {
    const [line, { shown }] = [this.content(), this.rules()];
    const { data, divisao, contexto, tipo } = line;
    const isSameType =
      favoriteId(asText(contexto?.CTXT_ID), asText(tipo?.ID)) === this.heldFavourite();
    const hidden = isSameType ? line : { ...this.#newLine(), data, divisao };
    const values = (Object.keys(shown) as LineField[]).map((key) => {
      // A favourite may set the type although the field for it is hidden.
      const isTaken = shown[key] || key === 'tipo';
      return [key, isTaken ? (this.control(key).value as unknown) : hidden[key]];
    });
    const distance = shown.itinerario && { quantidadeKm: this.#distance() };
    const plate = shown.matricula && { matricula: this.plate.given() };
    Object.assign(line, Object.fromEntries(values), distance, plate);
  }

  imagenScan(text: string): void {
    for (const [key, value] of Object.entries(readInvoiceCode(text ?? ''))) {
      setByUser(this.form().controls[key], value);
    }
  }

  onFavSelected({ contexto, tipo }: ExpenseFavorite): void {
    const { id, description, tp_expense } = contexto;
    // In this order: a new context empties the type.
    setByUser(this.control('contexto'), {
      CTXT_ID: id,
      DESCRIPTION: description,
      TP_EXPENSE: tp_expense,
    });
    setByUser(this.control('tipo'), { ID: tipo.id, DESCRIPTION: tipo.description });
  }

  updMatricula(): void {
    this.plate.addTyped();
  }

  protected control(key: LineField): AbstractControl {
    return this.form().controls[key];
  }

  protected mustFill(key: LineField): boolean {
    return this.rules().required.includes(key) || this.isRequired(key);
  }

  #choice<T>(key: LineField) {
    return chosenRow<T>(() => this.control(key));
  }

  #newLine(): ExpenseLine {
    const line = new ExpenseLine({}, this.relatorio);
    const { user_currency: currency, user_div, user_cc } = this.#expenses.getUserConfig() ?? {};
    if (currency?.id) line.moeda = { code: asText(currency.description), id: currency.id };
    line.divisao ||= costUnitOf(user_div);
    line.centroCusto ||= costUnitOf(user_cc);
    return line;
  }

  /** If the receipt can't be fetched, the line opens without it, and the message bar says why. */
  async #fetchReceipt(): Promise<void> {
    const line = this.content();
    if (!line.doc_length || !line.doc_link) return;
    const address = this.httpService.getHttpServer() + line.doc_link;
    const descriptor = { filename: line.doc_name, mimetype: line.doc_mimetype };
    const file = await firstValueFrom(this.#files.getFile(address, descriptor));
    if (file?.size) line.upload = [file];
  }

  #searchTypes(text: string, id: string) {
    const [contextId, headerId] = [this.ctxtId(), this.relatorio?.id];
    return this.#expenses.getTipoItemsCtxt(text, id, contextId, this.tipoPagamento(), headerId);
  }

  #followCurrency(): void {
    const [currency, rate] = [this.#currency(), this.control('cambio')];
    // Set the rate first. Switching the control on or off emits its value again, and `#rates` would
    // store the old currency's rate for the new one.
    startAnew(rate, this.#rates.get(currency) ?? '');
    switchControl(rate, !!currency);
  }

  #askForRate(): void {
    const rate = this.control('cambio');
    this.reads.follow(this.form(), {
      owner: rate,
      target: rate,
      name: this.labelText('cambio'),
      about: () => !this.#rates.has(this.#currency()) && this.#currency(),
      read: async (currency) => {
        const value = await this.#expenses.getCambio(this.relatorio?.id ?? '', currency);
        // If the user can't fill in the rate, the server sets it.
        if (readAmount(value) || rate.disabled) return value;
        throw new ReadFailure('The currency has no rate');
      },
      use: (value) => {
        this.content().serverExchangeRates.push(value);
        propose(rate, value);
      },
    });
  }

  /** Reads the full expense type if a favourite or a stored line has only its id and name. */
  #askForRules(): void {
    this.reads.follow(this.form(), {
      owner: this.control('tipo'),
      target: this.#namedType,
      name: this.labelText('tipo'),
      about: () => {
        const { ID, DESCRIPTION, ...rules } = this.#type();
        const isNamed = !!ID && this.rules().shown.tipo && !Object.keys(rules).length;
        return isNamed && { id: asText(ID), text: asText(DESCRIPTION) };
      },
      read: ({ id, text }) => answerOf(this.#searchTypes(text, id)),
      use: (rows) => this.#namedType.set(rows.find((row) => asText(row.ID) === this.itmId()) ?? {}),
    });
  }
}
