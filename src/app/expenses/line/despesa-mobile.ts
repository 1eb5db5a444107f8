import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, ElementRef, inject, signal, viewChild } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { ActivatedRoute, Router } from '@angular/router';
import { filter, firstValueFrom, map, tap } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { setByUser } from '@framework/fields/control-binding';
import { KelNgUiField } from '@framework/fields/field/field';
import { KelNgUiFileUploadMobile } from '@framework/files/mobile/file-upload-mobile';
import { KelNgUiQrScanner } from '@framework/files/qr-scanner/qr-scanner';
import { KelNgUtilService } from '@framework/files/util-service';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { RecordSaveState } from '@framework/records/record-save-state';
import { RecordScreen } from '@framework/records/record-screen';
import { operationOf } from '@framework/screens/bases/call-service';
import { FormBase } from '@framework/screens/bases/form-base';
import { withPoint } from '@framework/values/money';
import { asText } from '@framework/values/texts';
import type { ViewConfig } from '@framework/view-config/view-config';
import { LoadState } from '@framework/screens/load-state';
import { BackButton } from '../back-button';
import {
  colleaguesField,
  costCentreField,
  currencyField,
  divisionField,
  paymentTypeField,
  projectField,
} from '../common-fields';
import type { ExpenseContext, ExpenseItemType, Itinerary } from '../expense-rows';
import { ExpensesService } from '../expenses-service';
import { injectWayBack } from '../inject-way-back';
import { chosen, dateField, newChoices, switchControl } from '../form-controls';
import { autoField } from '../look-up-fields';
import { groupOf, type ExpenseReportPayment } from '../report/expense-report-payment';
import { favoriteId, type ExpenseFavorite } from './expense-favorites-service';
import { ExpenseLine } from './expense-line';
import { FavoritosChips } from './favoritos-chips';
import { readInvoiceCode } from './invoice-code';
import { lineRules, VALUE_FIELDS, type LineField, type LineRules } from './line-rules';
import { PlateChoice } from './plate-choice';
import { RateChoice } from './rate-choice';

/** Adds or changes one expense. Without an open report it also asks for what a report needs. */
@Component({
  selector: 'despesa-mobile',
  imports: [
    BackButton,
    FavoritosChips,
    KelNgUiField,
    KelNgUiFileUploadMobile,
    LoadState,
    KelNgUiQrScanner,
    MatButton,
    NgTemplateOutlet,
    RecordSaveState,
    RecordScreen,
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
  readonly #route = inject(ActivatedRoute);

  /** The payment data of the open report, if there is one. */
  relatorio?: ExpenseReportPayment;
  readonly tipoPagamento = signal('');
  readonly tipoDesp = signal('');
  readonly ctxtId = signal('');
  readonly itmId = signal('');
  readonly plateLength = 8;
  readonly showAddMatricula = computed(() => this.plate.isTyped(this.plateLength));
  /** What the scanner hides, so that the camera shows. */
  readonly elementsRef = computed(() => [this.page()].filter((element) => !!element));

  protected readonly rules = computed(() => this.#rulesNow());
  protected readonly unchecked = computed(() => {
    const checked: string[] = this.rules().checked;
    return Object.keys(this.form().controls).filter((key) => !checked.includes(key));
  });
  protected readonly hasDetails = computed(() => {
    const { motivo, matricula, quantidadeKm, itinerario } = this.rules().shown;
    return motivo || matricula || quantidadeKm || itinerario;
  });
  protected readonly canUpload = computed(() => this.control('upload').enabled);
  protected readonly heldFavourite = computed(() =>
    favoriteId(chosen(this.control('contexto'), 'CTXT_ID'), chosen(this.control('tipo'), 'ID')),
  );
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
  protected readonly rate: RateChoice = new RateChoice(
    (currency) =>
      this.unlessOvertaken(this.#expenses.getCambio(this.relatorio?.id ?? '', currency)),
    () => this.control('moeda'),
    () => this.control('cambio'),
  );
  /** "known" too for the employee's own currency, and where the organisation shows no rate. */
  protected readonly rateState = computed(() => {
    const own = asText(this.#expenses.getUserConfig()?.user_currency?.id);
    const isForeign = chosen(this.control('moeda'), 'id') !== own;
    const isAsked = isForeign && this.rules().shown.cambio && this.isVisible('cambio');
    return isAsked && !this.control('cambio').value ? this.rate.state() : 'known';
  });
  protected readonly rateTexts = ownTexts({
    pt: {
      known: '',
      reading: 'À espera do câmbio de',
      unread: 'Escreva ou peça de novo o câmbio de',
      again: 'Pedir de novo o câmbio',
    },
    en: {
      known: '',
      reading: 'Waiting for the exchange rate of',
      unread: 'Type or ask again for the exchange rate of',
      again: 'Ask again for the rate',
    },
  });
  protected readonly missingRate = computed(() => {
    const text = this.rateTexts()[this.rateState()];
    return text && `${text} ${chosen(this.control('moeda'), 'code')}`;
  });
  protected readonly fields = {
    tipoPagamento: paymentTypeField('tipoPagamento', this.#expenses),
    contexto: autoField<ExpenseContext>('contexto', {
      key: 'CTXT_ID',
      text: 'DESCRIPTION',
      scope: this.tipoPagamento,
      search: (text, id) =>
        this.#expenses
          .getContexto(text, id, this.tipoPagamento())
          .pipe(map((rows) => rows.filter(({ TP_EXPENSE }) => TP_EXPENSE !== 'AD'))),
    }),
    tipo: autoField<ExpenseItemType>('tipo', {
      key: 'ID',
      text: 'DESCRIPTION',
      scope: this.ctxtId,
      search: (text) => this.#searchTypes(text),
    }),
    data: dateField('data'),
    dataInicio: dateField('dataInicio'),
    dataFim: dateField('dataFim', 'dataInicio'),
    dataBuy: dateField('dataBuy'),
    moeda: currencyField('moeda', this.#expenses),
    itinerario: autoField<Itinerary>('itinerario', {
      key: 'ID',
      text: 'VALUE',
      search: (text, id) => this.#expenses.getItinerariosAc(text, id),
    }),
    colaboradores: colleaguesField('colaboradores', this.#expenses, this.itmId),
    divisao: divisionField('divisao', this.#expenses),
    centroCusto: costCentreField('centroCusto', this.#expenses),
    projeto: projectField('projeto', this.#expenses),
    motivoValorExcedido: {
      name: 'motivoValorExcedido',
      type: 'domainSelect' as const,
      domainName: 'PAY_EXP_REASON_EXCEEDED',
      forceFirst: false,
      allOption: false,
    },
  };

  private readonly page = viewChild<ElementRef<HTMLElement>>('page');

  constructor() {
    super();
    this.viewName.set('FenwaExpensesDespesasMobile');
    this.mode.set('insert');
    this.service.set(this.#expenses);
    this.submitFn.set(operationOf(this.#expenses, 'setExpenseMobile'));
    this.submitted.subscribe(injectWayBack());
  }

  override ngOnInit(): void {
    this.#colleagues.hideColabAutocompleteVisble();
    if (!this.#expenses.getUserConfig()) return this.goBack();
    const payment = this.#expenses.getCurrentHeaderSelected()?.pagamentoForm;
    this.relatorio = payment?.id ? payment : undefined;
    this.tipoPagamento.set(asText(this.relatorio?.tipoPagamento?.TYPE));
    const line = this.#expenses.getCurrentExpenseSelected();
    const isStored = line?.id && line.headerId === this.relatorio?.id;
    this.content.set(isStored ? line : new ExpenseLine({}, this.relatorio));
    this.id.set(this.content().id);
    super.ngOnInit();
  }

  override async getViewConfig(): Promise<ViewConfig | undefined> {
    const [view] = await Promise.all([super.getViewConfig(), this.#fetchReceipt()]);
    return view;
  }

  override setConfigurations(): void {
    this.#toolbar.setHeaderLocation({ order: 2, name: this.labelText('Titulo') });
    super.setConfigurations();
  }

  /** No date of a line is a birthday. */
  override calculateAge(): undefined {}

  override setFormDefaultValues(): void {
    const line = this.content();
    if (!this.isEditMode()) {
      const { user_currency: currency, user_div, user_cc } = this.#expenses.getUserConfig() ?? {};
      if (currency?.id) line.moeda ||= { code: asText(currency.description), id: currency.id };
      line.divisao ||= groupOf(user_div);
      line.centroCusto ||= groupOf(user_cc);
    }
    const asDefault = (date: unknown) => this.dateService.formatDate(date, 'YYYYMMDD');
    if (!line.dataInicio && this.relatorio?.dataInicio) {
      line.data = line.dataInicio = asDefault(this.relatorio.dataInicio);
    }
    line.dataFim ||= asDefault(this.relatorio?.dataFim);
    // The select shows a stored code only as a domain value.
    const reason = line.motivoValorExcedido;
    if (reason && typeof reason === 'string') line.motivoValorExcedido = { value: reason };
    super.setFormDefaultValues();
  }

  override setInitialValueCheck(): void {
    this.#watchChoices();
    this.#watchCurrency();
    this.#switchValueFields();
    super.setInitialValueCheck();
  }

  /** A disabled control is never invalid. Nothing is written, so a field that comes back counts again. */
  override isFormValid(): boolean {
    if (!this.loaded() || !this.form().dirty || this.submitting() || this.missingRate())
      return false;
    return this.rules().checked.every((key) => !this.control(key).invalid);
  }

  /** A press may come before the button has gone for want of a rate. */
  override async submit(): Promise<void> {
    await this.unlessOvertaken(this.rate.answered());
    if (!this.missingRate()) await super.submit();
  }

  override getFormValues(): void {
    this.#emptyUnused();
    super.getFormValues();
    if (this.tipoPagamento() === 'A') return;
    // The rate that was read goes out also where the user can't edit it.
    const line = this.content();
    line.cambio = line.moeda ? asText(this.control('cambio').value) : '';
  }

  goBack(): void {
    void this.#router.navigate(['../'], { relativeTo: this.#route });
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

  #rulesNow(): LineRules {
    return lineRules({
      paymentType: this.tipoPagamento(),
      hasContext: !!chosen(this.control('contexto'), 'CTXT_ID'),
      kind: this.tipoDesp(),
      type: this.control('tipo').value,
      hasReport: !!this.relatorio,
      asksReasonExceeded: this.#expenses.getUserConfig()?.show_reason_exceeded === 'Y',
    });
  }

  /** What a new line no longer shows is as when the form opened. A stored one keeps what it has. */
  #emptyUnused(): void {
    if (this.isEditMode()) return;
    const [line, form] = [this.content(), this.form()];
    const unused = this.#rulesNow().unused.map((key) => [key, form.controls[key]]);
    const fields = this.formSpec()?.controls.insert ?? {};
    this.rate.startWith(asText(line.moeda?.id));
    form.patchValue(this.valueSetGet.setValues(line, Object.fromEntries(unused), fields));
  }

  /** A line whose receipt can't be fetched opens without it; the message bar has said why. */
  async #fetchReceipt(): Promise<void> {
    const line = this.content();
    if (!line.doc_length || !line.doc_link) return;
    const address = this.httpService.getHttpServer() + line.doc_link;
    const descriptor = { filename: line.doc_name, mimetype: line.doc_mimetype };
    const file = await firstValueFrom(this.#files.getFile(address, descriptor));
    if (file?.size) line.upload = [file];
  }

  #watchChoices(): void {
    const [payment, context, type, itinerary] = (
      ['tipoPagamento', 'contexto', 'tipo', 'itinerario'] as const
    ).map((key) => this.control(key));
    const holdContext = () => {
      this.tipoDesp.set(chosen(context, 'TP_EXPENSE'));
      this.ctxtId.set(chosen(context, 'CTXT_ID'));
    };
    holdContext();
    this.itmId.set(chosen(type, 'ID'));
    this.plate.start();

    newChoices(payment, 'ID').subscribe(() => {
      this.tipoPagamento.set(chosen(payment, 'TYPE'));
      context.setValue('');
      holdContext();
      this.#switchValueFields();
    });
    newChoices(context, 'CTXT_ID')
      .pipe(filter(Boolean))
      .subscribe(() => {
        holdContext();
        if (!context.dirty) return;
        type.setValue('');
        this.control('colaboradores').setValue([]);
        this.#emptyUnused();
      });
    newChoices(type, 'ID')
      .pipe(filter(Boolean))
      .subscribe((id) => {
        this.itmId.set(id);
        this.plate.reset();
      });
    itinerary.valueChanges
      .pipe(
        map(() => chosen(itinerary, 'KMS')),
        filter(Boolean),
      )
      .subscribe((distance) => this.control('quantidadeKm').setValue(withPoint(distance)));
  }

  /** By id once there is a type: two may have similar names, and only the right one has its flags. */
  #searchTypes(text: string) {
    const type = this.control('tipo');
    const [contextId, headerId] = [this.ctxtId(), this.relatorio?.id];
    const takeOnly = ([only, ...others]: ExpenseItemType[]) => {
      if (!only?.ID || others.length || contextId !== this.ctxtId()) return;
      // What the user is typing stays as it is.
      if (!type.value) {
        // A stored line keeps its empty type until its context changes.
        const isAsked = !this.isEditMode() || this.control('contexto').dirty;
        if (contextId && isAsked) type.setValue(only);
      } else if (chosen(type, 'ID')) {
        // Silent for the field, which would ask again, but not for the form.
        type.setValue(only, { emitEvent: false });
        this.form().updateValueAndValidity();
      }
    };
    return this.#expenses
      .getTipoItemsCtxt(text, chosen(type, 'ID'), contextId, this.tipoPagamento(), headerId)
      .pipe(tap(takeOnly));
  }

  #switchValueFields(): void {
    const on = this.tipoPagamento() !== 'A';
    for (const key of VALUE_FIELDS) switchControl(this.control(key), on, this.formSpec(), key);
    if (on) this.#followCurrency();
  }

  #watchCurrency(): void {
    this.rate.startWith(chosen(this.control('moeda'), 'id'));
    // Also for the same currency, chosen again after its rate could not be read.
    this.control('moeda').valueChanges.subscribe(() => this.#followCurrency());
  }

  #followCurrency(): void {
    const hasCurrency = !!chosen(this.control('moeda'), 'id');
    switchControl(this.control('cambio'), hasCurrency, this.formSpec(), 'cambio');
    this.rate.follow();
  }
}
