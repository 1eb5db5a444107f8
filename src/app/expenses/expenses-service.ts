import { Injectable, untracked } from '@angular/core';
import { Subject, type Observable } from 'rxjs';
import { askedEarly } from '@core/asked-early';
import { HTTP_FAILURE, isGood, isRefusal, OTHER_FAILURE } from '@core/http/api-response';
import type { ApiResponse } from '@core/http/api-response';
import { multipart } from '@core/http/multipart';
import {
  failRead,
  firstIn,
  nothingIfUnread,
  readRows,
  readValue,
  recordIn,
  replyTo,
  rowsIn,
  type ServerRow,
} from '@core/http/read-reply';
import { ReadFailure } from '@core/http/read-failure';
import { isWorthRetrying } from '@core/lost-read';
import { keptPerPerson, signalPerPerson } from '@core/user-session';
import { employeeKey, sameEmployee } from '@framework/values/employee-number';
import { asText } from '@framework/values/texts';
import type { ExpenseDisplacement } from './displacement/expense-displacement';
import { ExpenseLookUps } from './expense-look-ups';
import type { AdvanceType, Currency, ExpenseUserConfig, InvitedEmployee } from './expense-rows';
import type { ExpenseLine } from './line/expense-line';
import { ReferenceList } from './reference-list';
import type { ExpenseReport, ReportRecord } from './report/expense-report';
import type { Period } from './report/report-rules';

/** The first server version that has open reports, their displacements, and advances. */
export const REPORTS_VERSION = 101400;
/**
 * The first server version that has a travel's detail page, and lets a manager see a colleague's
 * travels.
 */
export const TRAVEL_DETAIL_VERSION = 301702;

/**
 * The procedure that returns the employee's expense settings, such as the bank account into which
 * advances are paid.
 */
export const GET_CONFIG = 'PAY_EXP_JSON.GET_CONFIGS_APP';

/** The values that the user has changed in a report's form, by the path of each control. */
export interface TypedValues {
  reportId: string;
  values: Record<string, unknown>;
  /** The period of the report's lines when the user typed the values. */
  period?: Period;
}

/** What the screens of one employee's report share, such as the line that is being edited. */
class Editing {
  report?: ExpenseReport;
  line?: ExpenseLine;
  displacement?: ExpenseDisplacement;
  typed?: TypedValues;
  step = 0;
  furthestStep = 0;
  tab = 0;
  route = '';
  selectedReport?: object;
  actions = true;
}

/**
 * Calls the server's expense procedures. The expenses area and the approvals each have their own
 * instance.
 */
@Injectable()
export class ExpensesService extends ExpenseLookUps {
  readonly #config = signalPerPerson<{ employee: string; config?: ExpenseUserConfig }>(() => ({
    employee: '',
  }));
  readonly #configReads = keptPerPerson(
    () => new Map<string, Promise<ExpenseUserConfig | undefined>>(),
  );
  readonly #currencies = new ReferenceList(() =>
    readRows<Currency>(this.http.read('sc_json.get_currencies', { pv_version: '2' }), 'currencies'),
  );
  readonly #advanceTypes = new ReferenceList(() =>
    this.getParamItems(this.colleagues.getCurrentSelectedColaborador()),
  );
  readonly #editingOf = keptPerPerson(() => new Map<string, Editing>());
  readonly #tabChanges = new Subject<unknown>();

  constructor() {
    super();
    untracked(() => {
      void this.loadMoedas().catch(nothingIfUnread);
      void this.advanceTypes().catch(nothingIfUnread);
    });
  }

  /**
   * Gives `undefined` if the server refuses, and rejects after any other failure. Calls at the same
   * time for the same employee share one request.
   */
  loadUserConfig(): Promise<ExpenseUserConfig | undefined> {
    const [employee, reads] = untracked(() => [this.employee(), this.#configReads()] as const);
    const key = employeeKey(employee);
    const read = reads.get(key) ?? this.#readConfig(employee).finally(() => reads.delete(key));
    reads.set(key, read);
    return read;
  }

  /** `undefined` if the loaded settings belong to an employee who is no longer selected. */
  getUserConfig(): ExpenseUserConfig | undefined {
    const { employee, config } = this.#config();
    return sameEmployee(employee, this.employee()) ? config : undefined;
  }

  isVersionAct(version: number): boolean {
    const loaded = Number(this.getUserConfig()?.version);
    return !!loaded && loaded >= version;
  }

  /**
   * Runs `read` if the server has at least this version, and otherwise gives `undefined`. The
   * version comes with `config`. Rejects if the settings are empty, since they name no version. To
   * save time, `read` already starts while `config` is loading, unless the known version is too
   * old. An older server's refusal isn't shown to the user.
   */
  async readSince<T>(
    version: number,
    config: Promise<unknown>,
    read: () => Promise<T>,
  ): Promise<T | undefined> {
    const isThere = config.then(() => {
      const settings = this.getUserConfig();
      // Empty settings name no version, which doesn't mean that the server is old.
      if (settings && !Object.keys(settings).length) throw new ReadFailure('No expense settings');
      return this.isVersionAct(version);
    });
    let reading: Promise<T> | undefined;
    if (!this.getUserConfig() || this.isVersionAct(version)) {
      this.http.askAhead(
        isThere.catch(() => false),
        () => (reading = askedEarly(read())),
      );
    }
    return (await isThere) ? (reading ?? read()) : undefined;
  }

  /** The open report, or `undefined` if there is none. Some servers reply with an error then. */
  async getCurrentHeader(): Promise<ReportRecord | undefined> {
    const params = { pv_user: '', pv_cad_nre: this.employee(), pv_version: 2 };
    const reply = await replyTo(this.http.read('pay_exp_json.get_current_header', params));
    const isSessionLost = reply.status === 0 && !isRefusal(reply);
    if (isSessionLost || [HTTP_FAILURE, OTHER_FAILURE].includes(reply.status)) {
      failRead(reply, 'report');
    }
    if (!isGood(reply) || (!reply.withoutEnvelope && !reply.message[0])) return undefined;
    const report = firstIn<ReportRecord>(reply, { known: ['id'] });
    return Object.keys(report).length ? report : undefined;
  }

  setExpenseMobile(line: ExpenseLine): Promise<ApiResponse> {
    return this.#post('pay_exp_json.set_expenses_mobile', line.toData(this.employee()));
  }

  /** Submits the report for approval. */
  setHeaderMobile(report: ExpenseReport, withIban = false): Promise<ApiResponse> {
    return this.#post('pay_exp_json.set_header', report.toFormData(withIban));
  }

  setDeslocacaoMobile(displacement: ExpenseDisplacement): Promise<ApiResponse> {
    const headerId = this.getCurrentHeaderSelected()?.pagamentoForm.id;
    return this.#post('pay_exp_json.set_expenses_countries', displacement.toFormData(headerId));
  }

  removeExpense(lineId: string): Promise<ApiResponse> {
    return this.#write('PAY_EXP_JSON.DEL_EXPENSES', { pv_id: lineId });
  }

  removeDeslocacao(displacementId: string): Promise<ApiResponse> {
    return this.#write('PAY_EXP_JSON.del_pay_exp_expenses_countries', { pv_id: displacementId });
  }

  /** Reads the currencies anew, and keeps them. It rejects after a failure. */
  loadMoedas(): Promise<Currency[]> {
    return this.#currencies.load();
  }

  /** The kept currencies. If there are none yet, reads them first. */
  currencies(): Promise<Currency[]> {
    return this.#currencies.whenRead();
  }

  getMoedas(): Currency[] | undefined {
    return this.#currencies.rows();
  }

  getMoedaById(id: unknown): string {
    const wanted = asText(id);
    return (wanted && this.getMoedas()?.find((row) => asText(row.id) === wanted)?.code) || '';
  }

  getParamItems(employee = ''): Promise<AdvanceType[]> {
    const params = { pv_cad_nre: employee, pv_tp_expense: 'AD' };
    return readRows(this.http.read('pay_exp_json.get_param_items_by_ctx_type', params), 'items');
  }

  /** The kept advance types. If there are none yet, reads them first. */
  advanceTypes(): Promise<AdvanceType[]> {
    return this.#advanceTypes.whenRead();
  }

  getParams(): AdvanceType[] | undefined {
    return this.#advanceTypes.rows();
  }

  getParamType(id: unknown): AdvanceType | undefined {
    return this.getParams()?.find((type) => type.id === id);
  }

  /** The exchange rate, or "" if the server has none. */
  async getCambio(headerId: string, currencyId: string, refDate = ''): Promise<string> {
    const params = { pv_header_id: headerId, pv_currency_org: currencyId, pv_dt_ref: refDate };
    const request = this.http.read('pay_Exp_json.get_exchange_rate', params);
    return asText(await readValue(request, 'exchange_rate', { refusal: 'empty' }));
  }

  /**
   * The colleagues who share an expense. If the server refuses the call or doesn't know it, the
   * list is empty and no error shows.
   */
  async getColaboradores(lineId: string): Promise<InvitedEmployee[]> {
    const path = 'pay_exp_json.get_exp_expenses_emps';
    const reply = await replyTo(this.http.read(path, { pv_exp_line_id: lineId }, { quiet: true }));
    const { message, status, id, outdated } = reply;
    if (isWorthRetrying(reply)) this.http.handleErrorMessage(message, { url: path }, status);
    else if (status <= 0 && id !== 401 && !outdated) return [];
    return rowsIn(reply, 'EXP_EMPS', { blank: 'fails' });
  }

  // The next three methods are for approvers. After a failure they never give an empty list: the
  // approver couldn't reject lines that are missing.

  async getHeaderByKey<T = ServerRow>(headerId: string | number): Promise<T | undefined> {
    const request = this.http.read('pay_exp_json.get_exp_header_json', { pv_id: headerId });
    return (await readRows<T>(request, 'EXPENSES')).at(0);
  }

  async getLinesByKey<T = ServerRow>(
    headerId: string | number,
  ): Promise<(T & { selected: boolean })[]> {
    const request = this.http.read('pay_exp_json.get_exp_lines_json', { pv_header_id: headerId });
    const lines = await readRows<T & { REJ_LINE?: string }>(request, 'EXPENSES', {
      blank: 'fails',
    });
    return lines.map((line) => ({ ...line, selected: line.REJ_LINE === 'Y' }));
  }

  getAdiantamentosByKey<T = ServerRow>(advanceId: string | number): Promise<T[]> {
    const params = { pv_id_exp_advancement: advanceId };
    // The server misspells the key "ADVENCEMENTS".
    return readRows(
      this.http.read('pay_exp_json.get_exp_header_advanc_json', params),
      'ADVENCEMENTS',
    );
  }

  /**
   * Rejects lines of a report. If no other line is left, the server rejects the whole report, and
   * the reply's text is "HEADER_REJECTED".
   */
  rejectLines(
    headerId: string | number,
    comment: string,
    lineIds: readonly (string | number)[],
  ): Promise<ApiResponse> {
    return this.#write('pay_exp_json.reject_lines_sub', {
      pv_exp_header_id: headerId,
      pv_rej_comment: comment,
      parr_exp_lines_id: lineIds,
    });
  }

  setCurrentHeaderSelected(report: ExpenseReport | undefined): void {
    this.#editing().report = report;
    if (!report) this.#editing().furthestStep = 0;
  }

  getCurrentHeaderSelected(): ExpenseReport | undefined {
    return this.#editing().report;
  }

  setCurrentExpenseSelected(line: ExpenseLine | undefined): void {
    this.#editing().line = line;
  }

  getCurrentExpenseSelected(): ExpenseLine | undefined {
    return this.#editing().line;
  }

  setCurrentDeslocacao(displacement: ExpenseDisplacement | undefined): void {
    this.#editing().displacement = displacement;
  }

  getCurrentDeslocacao(): ExpenseDisplacement | undefined {
    return this.#editing().displacement;
  }

  /**
   * The server gets these values only when the report is submitted, so they must outlive the form.
   */
  setTypedValues(typed: TypedValues | undefined): void {
    this.#editing().typed = typed;
  }

  getTypedValues(reportId: string): TypedValues {
    const { typed } = this.#editing();
    return typed?.reportId === reportId ? typed : { reportId, values: {} };
  }

  setStepIndex(index: number): void {
    const editing = this.#editing();
    editing.step = index;
    editing.furthestStep = Math.max(index, editing.furthestStep);
  }

  getFurthestStep(): number {
    return this.#editing().furthestStep;
  }

  getStepIndex(): number {
    return this.#editing().step;
  }

  /**
   * Kept separately for each employee, so that no form opens one person's line under another's
   * name.
   */
  #editing(): Editing {
    const all = this.#editingOf();
    const key = employeeKey(this.employee());
    const editing = all.get(key) ?? new Editing();
    all.set(key, editing);
    return editing;
  }

  async #readConfig(employee: string): Promise<ExpenseUserConfig | undefined> {
    const params = { pv_cad_nre: employee, pv_version: '2' };
    const reply = await replyTo(this.http.read(GET_CONFIG, params));
    let config: ExpenseUserConfig | undefined;
    try {
      if (!isRefusal(reply)) config = recordIn(reply, 'configs', { missing: 'empty' });
      return config;
    } finally {
      // eslint-disable-next-line no-restricted-syntax -- the employee who is selected now
      if (!reply.outdated && sameEmployee(employee, this.employee())) {
        this.#config.set({ employee, config });
      }
    }
  }

  #write(path: string, params: object): Promise<ApiResponse> {
    return replyTo(this.http.get(path, params, { write: true }));
  }

  #post(path: string, body: FormData): Promise<ApiResponse> {
    return replyTo(this.http.post(path, body, { write: true }));
  }

  // Public API: organisations' own screens use these.

  setDocuments({ id, fileUpload }: { id?: string; fileUpload?: File[] }): Promise<ApiResponse> {
    const upload = new ExpenseDocumentsUpload(fileUpload, id);
    return this.#post('pay_exp_json.set_pay_exp_exp_hdr_docs', upload.toFormData());
  }

  setIndexTab(index: number): void {
    this.#editing().tab = index;
  }

  getIndexTab(): number {
    return this.#editing().tab;
  }

  tabChange(value: unknown): void {
    this.#tabChanges.next(value);
  }

  getTabChange(): Observable<unknown> {
    return this.#tabChanges.asObservable();
  }

  setRoute(route: string): void {
    this.#editing().route = route;
  }

  getRoute(): string {
    return this.#editing().route;
  }

  setSelectedReport(report: object | undefined): void {
    this.#editing().selectedReport = report;
  }

  getSelectedReport(): object | undefined {
    return this.#editing().selectedReport;
  }

  enableActions(enabled: boolean): void {
    this.#editing().actions = enabled;
  }

  hasActions(): boolean {
    return this.#editing().actions;
  }
}

// Public API: organisations' own screens use these.

/** Files for a report as a whole. */
export class ExpenseDocumentsUpload {
  constructor(
    readonly fileUpload: File[] = [],
    readonly id = '',
  ) {}

  toFormData(): FormData {
    return multipart({ pv_header_id: this.id, pv_doc: this.fileUpload });
  }
}
