import { inject, Injectable } from '@angular/core';
import { defer, type Observable } from 'rxjs';
import type { ApiResponse } from '@core/http/api-response';
import { readRows, readWholeList } from '@core/http/read-reply';
import { signalPerPerson } from '@core/user-session';
import type { MarkingRecord } from '../../markings/clock-marking';
import { compactDay } from '../../markings/server-day';
import { RequestCalls } from '../frame/request-calls';
import type { AbsenceCodeRecord, AbsenceRequest, AbsenceTypeRecord } from './absence-request';

/** A recorded absence that a request would justify. */
export interface JustifiableAbsence {
  Description?: string;
  DtStart?: string;
  DtEnd?: string;
  HourStart?: string;
  HourEnd?: string;
}

@Injectable()
export class AbsencesService {
  readonly #calls = inject(RequestCalls);

  /** The codes that the last search found. */
  readonly codes = signalPerPerson<AbsenceCodeRecord[]>(() => []);

  getTipoAusencia(): Promise<AbsenceTypeRecord[]> {
    const params = { pv_cad_nre_to: this.#calls.employee(), pv_version: '2' };
    return readWholeList(this.#calls.read('PAY_TG_ABS_PARAM_JSON.get_absent_types_json', params));
  }

  async getTipoAusenciaAC(type: string, search: string, count: number) {
    const reply = this.#calls.read('PAY_TG_ABS_PARAM_JSON.get_absent_codes_ac_json', {
      pv_cad_nre_to: this.#calls.employee(),
      pv_absent_type: type,
      pv_search: search,
      pv_nr_records: count,
    });
    const codes = await readRows<AbsenceCodeRecord>(reply, 'ABSENTS_CODES');
    this.codes.set(codes);
    return codes;
  }

  marcacaoAusenciasNormal(request: AbsenceRequest): Promise<ApiResponse> {
    const body = request.toData(this.#calls.employee());
    if (request.id) body.append('pv_id', String(request.id));
    body.append('pv_version', '2');
    return this.#calls.post('pay_tg_abs_json.set_absent_json', body);
  }

  getJustifiableAbsences(
    start: unknown,
    startHour: string,
    end: unknown,
    endHour: string,
  ): Observable<JustifiableAbsence[]> {
    return defer(() => {
      const reply = this.#calls.read('pay_tg_abs_json.get_absents_to_justify', {
        pv_cad_nre: this.#calls.employee(),
        pv_date_time_start: compactDay(start) + startHour,
        pv_date_time_end: compactDay(end) + endHour,
      });
      return readRows<JustifiableAbsence>(reply, 'Absents');
    });
  }

  getMarcacoesDia(date: unknown): Promise<MarkingRecord[]> {
    return this.#calls.markingsOn(date);
  }
}
