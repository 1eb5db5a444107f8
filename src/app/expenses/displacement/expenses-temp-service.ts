import { inject, Injectable } from '@angular/core';
import { Subject, type Observable } from 'rxjs';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { replyTo, type ServerRow } from '@core/http/read-reply';
import { signalPerPerson } from '@core/user-session';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import type { PaymentTypeRow } from '../expense-rows';
import { lookUpRows } from '../look-up-rows';

export interface TempLine extends ServerRow {
  ID: string | number;
}

/**
 * Expense lines that the server keeps until a report is made of them, and the period of that
 * report.
 */
@Injectable()
export class ExpensesTempService {
  readonly #http = inject(HttpApiService);
  readonly #colleagues = inject(KelColaboradorService);

  readonly #selected = signalPerPerson<TempLine[]>(() => []);
  readonly #start = signalPerPerson<unknown>(() => '');
  readonly #end = signalPerPerson<unknown>(() => '');
  readonly #starts = new Subject<unknown>();
  readonly #ends = new Subject<unknown>();
  readonly #paymentStarts = new Subject<unknown>();
  readonly #paymentTypes = new Subject<unknown>();

  getDateStart(): unknown {
    return this.#start();
  }

  getDataIni(): Observable<unknown> {
    return this.#starts.asObservable();
  }

  getDateEnd(): unknown {
    return this.#end();
  }

  getDataFim(): Observable<unknown> {
    return this.#ends.asObservable();
  }

  // Public API: organisations' own screens use these.

  getDespesasTemp(): Observable<TempLine[]> {
    const params = { pv_cad_nre: this.#colleagues.getSelectedOrOwn() };
    const request = this.#http.read('pay_exp_tmp_json.get_tmp_exp_lines', params);
    return lookUpRows(request, 'EXPENSES', { refusal: 'empty' });
  }

  getTipoPagamento(
    search: string,
    type: string | undefined,
    lines: readonly TempLine[],
  ): Observable<PaymentTypeRow[]> {
    const request = this.#http.read('pay_exp_param_json.get_payment_type_ac', {
      pv_search: search,
      pv_cad_nre: this.#colleagues.getSelectedOrOwn(),
      pv_nr_records: 25,
      pv_type: type ?? '',
      pv_check_can_create_header: 'Y',
      parr_tmp_lines_id: lines.map(({ ID }) => ID).join(','),
    });
    return lookUpRows(request, 'PAYMENT_TYPE');
  }

  setDataIni(date: unknown): void {
    this.#start.set(date);
    this.#starts.next(date);
  }

  setDataFim(date: unknown): void {
    this.#end.set(date);
    this.#ends.next(date);
  }

  setExpenseTemp(line: { toData(employee: string): FormData }): Promise<ApiResponse> {
    const body = line.toData(this.#colleagues.getSelectedOrOwn());
    return this.#post('pay_exp_tmp_json.set_pay_exp_tmp_lines', body);
  }

  async removeExpenseTemp(id: string | number): Promise<unknown> {
    const path = 'PAY_EXP_TMP_JSON.DEL_PAY_EXP_TMP_LINES';
    return (await replyTo(this.#http.get(path, { pv_id: id }, { write: true }))).message[0];
  }

  setHeaderTemp(
    header: { toFormData(lines: TempLine[], employee: string): FormData },
    lines: TempLine[],
  ): Promise<ApiResponse> {
    const body = header.toFormData(lines, this.#colleagues.getSelectedOrOwn());
    return this.#post('pay_exp_tmp_json.create_expenses_header', body);
  }

  setSelectedDespesas(lines: TempLine[]): void {
    this.#selected.set(lines);
  }

  getSelectedDespesas(): TempLine[] {
    return this.#selected();
  }

  setdataIniPagamento(date: unknown): void {
    this.#paymentStarts.next(date);
  }

  getDataIniPagamento(): Observable<unknown> {
    return this.#paymentStarts.asObservable();
  }

  setSelectedPaymentTypeo(type: unknown): void {
    this.#paymentTypes.next(type);
  }

  getSelectedPaymentType(): Observable<unknown> {
    return this.#paymentTypes.asObservable();
  }

  #post(path: string, body: FormData): Promise<ApiResponse> {
    return replyTo(this.#http.post(path, body, { write: true }));
  }
}
