import { inject, Injectable } from '@angular/core';
import { defaultIfEmpty, defer, firstValueFrom, forkJoin, ignoreElements, map } from 'rxjs';
import type { Observable } from 'rxjs';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { multipart } from '@core/http/multipart';
import { ReadFailure } from '@core/http/read-failure';
import { readRows, replyTo, type ReadOptions } from '@core/http/read-reply';
import { toSaveResult } from '@core/http/save-result';
import { KelNgUtilService } from '@framework/files/util-service';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { asText } from '@framework/values/texts';
import type { AdvancementRecord } from '../advances/advancement';
import type { NamedRow } from '../expense-rows';
import { ExpensesService } from '../expenses-service';
import { lookUpRows } from '../look-up-rows';
import { readAction } from './action-text';
import { TravelDisplacement } from './travel-displacement';
import { TravelExpense } from './travel-expense';
import { TravelForm } from './travel-form';
import type { TravelRating } from './travel-rating';
import type {
  TravelContextItem,
  TravelDisplacementRecord,
  TravelExpenseRecord,
} from './travel-part-rows';
import { hasAdvance, hasDocuments, hasExpenses, hasLegs } from './travel-rows';
import type { TravelAttachmentRecord, TravelLineRecord, TravelRecord } from './travel-rows';
import { TravelState } from './travel-state';

const PACKAGE = 'pay_exp_travel_json';
const WRITE = { write: true };
const NONE_IF_REFUSED: ReadOptions = { refusal: 'empty' };

/** A refusal means "none", unless the travel's own row shows that there is something. */
export const noneUnless = (isThere: boolean): ReadOptions =>
  isThere ? { blank: 'fails' } : NONE_IF_REFUSED;

/**
 * Calls the server's travel procedures. The expenses area and the approvals each have their own
 * instance. Reads that return a promise reject if they fail. But if the server refuses the list of
 * travels, or a travel's legs, expenses or advance, that counts as "none" by default.
 */
@Injectable()
export class TravelService extends TravelState {
  readonly #http = inject(HttpApiService);
  readonly #files = inject(KelNgUtilService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #expenses = inject(ExpensesService);
  #latestList?: Promise<TravelRecord[]>;

  getTravels(employee = this.#employee(), status = ''): Promise<TravelRecord[]> {
    const params = { pv_cad_nre: employee, pv_status: status };
    const request = this.#http.read(`${PACKAGE}.get_travel_header`, params);
    return (this.#latestList = readRows(request, 'TRAVELS', NONE_IF_REFUSED));
  }

  getTravelsByKey(travelId: string | number): Promise<TravelRecord[]> {
    return readRows(this.#readOfTravel(travelId, `${PACKAGE}.get_travel_header`), 'TRAVELS');
  }

  /** Never empty: a travel without displacements gets a blank one. */
  async getDisplacements(travelId: string | number, options = NONE_IF_REFUSED) {
    const request = this.#readOfTravel(travelId, `${PACKAGE}.get_travel_displacements`);
    const rows = await readRows<TravelDisplacementRecord>(request, 'DISPLACEMENTS', options);
    return rows.length ? rows : [new TravelDisplacement()];
  }

  /** Never empty: a travel without expenses gets a blank one. */
  async getTravelExpenses(travelId: string, options = NONE_IF_REFUSED) {
    const request = this.#readOfTravel(travelId, 'pay_exp_json.get_lines_assoc_travel');
    const rows = await readRows<TravelExpenseRecord>(request, 'LINES', options);
    return rows.length ? rows : [new TravelExpense(travelId)];
  }

  async getTravelAdvancement(travelId: string, options = NONE_IF_REFUSED) {
    const request = this.#readOfTravel(travelId, 'pay_exp_advan_json.get_advanc_assoc_travel');
    return (await readRows<AdvancementRecord>(request, 'ADVANCEMENTS', options)).at(0);
  }

  getAttachments(travelId: string): Promise<TravelAttachmentRecord[]> {
    const params = { pv_id_travel_header: travelId };
    const request = this.#http.read(`${PACKAGE}.get_travel_attachments`, params);
    return readRows(request, 'ATTACHMENTS', { blank: 'fails' });
  }

  /**
   * Reads a travel with all its parts, and makes it the selected form. Rejects if a part can't be
   * read, since a save would delete that part.
   */
  async getAllTravelInfo(card: TravelRecord, mobile: boolean): Promise<TravelForm> {
    const isLatest = this.formReads.begin();
    // The list may be loading again while its old cards still show: use the travel's new record.
    const travel = (await this.#latestList)?.find(({ ID }) => ID === card.ID) ?? card;
    const [DISPLACEMENTS, EXPENSES, ADVANCEMENT, upload] = await Promise.all([
      this.getDisplacements(travel.ID, noneUnless(hasLegs(travel))),
      this.#expensesWithColleagues(travel),
      this.getTravelAdvancement(travel.ID, noneUnless(hasAdvance(travel))),
      hasDocuments(travel) ? this.#allDocuments(travel.ID, mobile) : null,
    ]);
    const form = new TravelForm(Object.assign(travel, { DISPLACEMENTS, EXPENSES, ADVANCEMENT }));
    form.upload = upload;
    if (isLatest()) this.setSelectedTravelForm(form);
    return form;
  }

  // After a failure, the next four observables complete without a list. For the last two, a refusal
  // counts as an empty list.

  getTravelContextItems(line: TravelExpense, search = '', id = '') {
    const request = this.#http.read(`${PACKAGE}.get_travel_context_items`, {
      pv_cad_nre: this.#employee(),
      pv_payment_type: 'A',
      pv_header_id: line.headerId,
      pv_id: id,
      pv_search: id ? '' : search,
    });
    return lookUpRows<TravelContextItem>(request, 'items');
  }

  getZones(search = ''): Observable<NamedRow[]> {
    return lookUpRows(this.#http.read('pay_exp_json.get_zones_ac', { pv_search: search }), 'ZONES');
  }

  getDeslocacoesViagen(travelId: string): Observable<TravelDisplacementRecord[]> {
    const path = `${PACKAGE}.get_travel_displacem_regs`;
    const request = this.#readOfTravel(travelId, path, { pv_type: 'L' });
    return lookUpRows(request, 'EXP_DISPLACEM', NONE_IF_REFUSED);
  }

  getDespesasViagen(travelId: string, expenseHeaderId = ''): Observable<TravelLineRecord[]> {
    const more = { pv_type: 'L', pv_exp_header_id: expenseHeaderId };
    const request = this.#readOfTravel(travelId, `${PACKAGE}.get_lines_travel_header_json`, more);
    return lookUpRows(request, 'EXP_LINES', NONE_IF_REFUSED);
  }

  // If a file can't be downloaded, the user is informed, and the file is missing from the result.

  getAttachmentFile(link: string, filename: string, mimetype?: string) {
    return this.#files.getFile(link, { filename, mimetype }, 'POST');
  }

  getAttachmentFileMobile(link: string, filename: string, mimetype?: string) {
    return this.#files.getFile(this.#http.getHttpServer() + link, { filename, mimetype });
  }

  getAttachmentsFiles(rows: TravelAttachmentRecord[]): Observable<File[]> {
    return arrived(rows.map((it) => this.getAttachmentFile(it.DOC_LINK, it.NAME, it.MIMETYPE)));
  }

  getAttachmentsFilesMobile(rows: TravelAttachmentRecord[]): Observable<File[]> {
    return arrived(
      rows.map((it) => this.getAttachmentFileMobile(it.DOC_LINK, it.NAME, it.MIMETYPE)),
    );
  }

  setTravelClosed(travelId: string): Promise<ApiResponse> {
    return this.#change('close_exp_travel_header', travelId);
  }

  delTravel(travelId: string): Promise<ApiResponse> {
    return this.#change('del_exp_travel_header', travelId);
  }

  /** Rejects when the text can't be decoded, or the reply is empty. */
  async doAction(actionText: string): Promise<ApiResponse> {
    const { path, params } = readAction(actionText);
    const reply = await replyTo(this.#http.get(path, params, WRITE));
    if (reply.status > 0 && !reply.message[0]) throw new ReadFailure('The reply is empty', reply);
    return reply;
  }

  setTravel(form: TravelForm, employee = this.#employee()): Promise<ApiResponse> {
    return this.#post('set_travel_header', form.toData(), {
      pv_cad_nre: employee,
      ...(this.closesOnSave() && { pv_close_exp_travel: 'Y' }),
    });
  }

  setTravelRating(rating: TravelRating, employee = this.#employee()): Promise<ApiResponse> {
    return this.#post('set_exp_travel_rating', rating.toData(), { pv_cad_nre: employee });
  }

  setDisplacement(displacement: TravelDisplacement): Promise<ApiResponse> {
    const owner = this.#ofSelectedTravel('pv_travel_header_id');
    return this.#post('set_travel_displacements', displacement.toData(), owner);
  }

  async #expensesWithColleagues(travel: TravelRecord) {
    const rows = await this.getTravelExpenses(travel.ID, noneUnless(hasExpenses(travel)));
    const complete = async (row: TravelExpenseRecord | TravelExpense) =>
      row instanceof TravelExpense
        ? row
        : { ...row, EMPLOYEES: await this.#expenses.getColaboradores(asText(row.ID)) };
    return Promise.all(rows.map(complete));
  }

  async #allDocuments(travelId: string, mobile: boolean): Promise<File[]> {
    const rows = await this.getAttachments(travelId);
    const fetching = mobile ? this.getAttachmentsFilesMobile(rows) : this.getAttachmentsFiles(rows);
    const files = await firstValueFrom(fetching);
    if (files.length < rows.length) throw new ReadFailure('A document of the travel is missing');
    return files;
  }

  #employee(): string {
    return this.#colleagues.getCurrentSelectedColaborador();
  }

  #ofSelectedTravel(idName: string): Record<string, string> {
    return { pv_cad_nre: this.#employee(), [idName]: asText(this.getSelectedTravel()?.ID) };
  }

  #readOfTravel(travelId: string | number, path: string, more = {}): Observable<ApiResponse> {
    return this.#http.read(path, { pv_travel_header_id: travelId, ...more });
  }

  #change(procedure: string, travelId: string): Promise<ApiResponse> {
    return replyTo(this.#http.get(`${PACKAGE}.${procedure}`, { pv_id: travelId }, WRITE));
  }

  #post(procedure: string, data: FormData, more: Record<string, string>): Promise<ApiResponse> {
    for (const [name, value] of Object.entries(more)) data.append(name, value);
    return replyTo(this.#http.post(`${PACKAGE}.${procedure}`, data, WRITE));
  }

  // Public API: organisations' own screens use these.

  setTravelConcluded(travelId: string): Promise<ApiResponse> {
    return this.#change('conclude_exp_travel_header', travelId);
  }

  setExpense(line: TravelExpense): Promise<ApiResponse> {
    const owner = this.#ofSelectedTravel('pv_id_travel_header');
    return this.#post('set_travel_expenses_line', line.toData(), owner);
  }

  setAttachments(files: File[]): Observable<never> {
    const send = async () => {
      const [data, owner] = [
        multipart({ parr_doc: files }),
        this.#ofSelectedTravel('pv_travel_header_id'),
      ];
      const reply = await this.#post('set_pay_exp_travel_attachments', data, owner);
      if (toSaveResult(reply).status > 0) this.#http.handleSuccessMessage(reply.message);
    };
    return defer(send).pipe(ignoreElements());
  }

  async changePlanningStatus(
    selection: { length: number; toIdsData(): FormData } | undefined,
    status: string | number,
  ): Promise<ApiResponse> {
    if (!selection?.length) throw new Error('No travel is selected');
    const more = { pv_status: String(status) };
    const reply = await this.#post('change_planning_status', selection.toIdsData(), more);
    if (toSaveResult(reply).status > 0) this.#http.handleSuccessMessage(reply.message[0]);
    return reply;
  }
}

function arrived(downloads: Observable<File | undefined>[]): Observable<File[]> {
  return forkJoin(downloads).pipe(
    map((files) => files.filter((file) => !!file)),
    defaultIfEmpty([]),
  );
}
