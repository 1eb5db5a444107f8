import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, Subject, type Observable } from 'rxjs';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { readRows, readValue, replyTo, rowsIn, type ServerRow } from '@core/http/read-reply';
import { readSave, type SaveResult } from '@core/http/save-result';
import { keptPerPerson } from '@core/user-session';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import type { Advancement, AdvancementRecord } from './advancement';

const PACKAGE = 'pay_exp_advan_json';
const NONE_IF_REFUSED = { refusal: 'empty' } as const;

/**
 * Calls the server's cash-advance procedures. A refused list is read as empty; any other failed
 * read ends with a `ReadFailure`.
 */
@Injectable()
export class AdvanceService {
  readonly #http = inject(HttpApiService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #kept = keptPerPerson<{ advance?: AdvancementRecord; status?: unknown }>(() => ({}));
  readonly #tabChanges = new Subject<unknown>();

  getOnGoingAdvancements(employee = this.#employee()): Promise<AdvancementRecord[]> {
    return firstValueFrom(this.getOnGoingAdvancementsObs(employee));
  }

  getOnGoingAdvancementsObs(employee = this.#employee()): Observable<AdvancementRecord[]> {
    return this.#http
      .read(`${PACKAGE}.get_advanc_ongoing`, { pv_cad_nre: employee })
      .pipe(map((reply) => rowsIn<AdvancementRecord>(reply, 'ADVANCEMENTS', NONE_IF_REFUSED)));
  }

  setAdvancement(advancement: Advancement, employee = this.#employee()): Promise<ApiResponse> {
    const data = advancement.toData();
    data.append('pv_cad_nre', employee);
    return replyTo(this.#http.post(`${PACKAGE}.set_expenses_advancement`, data, { write: true }));
  }

  /**
   * The result has status -1 if the call failed or was refused. Otherwise it has the status of the
   * record in the reply, or 0 if there is none.
   */
  async setCancelAdvan(advanceId: string, reason = ''): Promise<SaveResult> {
    const params = { pv_header_id: advanceId, pv_cancel_msg: reason };
    const reply = await replyTo(
      this.#http.get(`${PACKAGE}.cancel_advance`, params, { write: true }),
    );
    const result = await readSave(reply, 'result');
    return reply.status > 0 ? result : { ...result, status: -1 };
  }

  #employee(): string {
    return this.#colleagues.getCurrentSelectedColaborador();
  }

  // Public API: organisations' own screens use these.

  getAdvancements(employee = this.#employee(), status = '', wfmStatus = '') {
    const params = { pv_cad_nre: employee, pv_status: status, pv_wfm_status: wfmStatus };
    const request = this.#http.read(`${PACKAGE}.get_header_advanc_json`, params);
    return readRows<AdvancementRecord>(request, 'ADVANCEMENTS', NONE_IF_REFUSED);
  }

  getExpenses(context = ''): Promise<ServerRow[]> {
    const params = { pv_adv_id: this.getSelectedAdvancement()?.ID ?? '', pv_ctxt: context };
    const request = this.#http.read(`${PACKAGE}.get_exp_adv_lines`, params);
    return readRows(request, 'LINES', NONE_IF_REFUSED);
  }

  getResume(): Promise<unknown> {
    const params = { pv_adv_id: this.getSelectedAdvancement()?.ID ?? '' };
    return readValue(this.#http.read(`${PACKAGE}.get_adv_resume`, params), 'RESUME');
  }

  getSelectedAdvancement(): AdvancementRecord | undefined {
    return this.#kept().advance;
  }

  setSelectedAdvancement(advance: AdvancementRecord | undefined): void {
    this.#kept().advance = advance;
  }

  getHeaderStatus(): unknown {
    return this.#kept().status;
  }

  setHeaderStatus(status: unknown): void {
    this.#kept().status = status;
  }

  getTabChange(): Observable<unknown> {
    return this.#tabChanges.asObservable();
  }

  tabChange(value: unknown): void {
    this.#tabChanges.next(value);
  }
}
