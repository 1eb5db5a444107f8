import { inject, Injectable } from '@angular/core';
import dayjs from 'dayjs';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import {
  nothingIfUnread,
  readFirst,
  readRows,
  replyTo,
  type ServerRow,
} from '@core/http/read-reply';
import { signalPerPerson } from '@core/user-session';
import { KelNgDateService } from '@framework/dates/date-service';
import { compactDay } from '../../markings/server-day';
import { RequestCalls } from '../frame/request-calls';
import type { HolidayChange, HolidayRequest, HolidaySwapForm } from './holiday-requests';

/** A booked day of holiday, which the employee can give up to cover an absence. */
export interface HolidayDay {
  DtStart?: string;
  DT_START?: string;
}

const yearEnd = () => dayjs().endOf('year');

@Injectable()
export class HolidaysService {
  readonly #calls = inject(RequestCalls);
  readonly #http = inject(HttpApiService);

  /** The working days from today to the end of the year, as they were last loaded. */
  readonly diasUteis = signalPerPerson<ServerRow[]>(() => []);

  constructor() {
    void this.loadDiasUteis().catch(nothingIfUnread);
  }

  marcacaoFerias(request: HolidayRequest): Promise<ApiResponse> {
    const body = request.toData(this.#calls.employee());
    body.append('pv_version', '2');
    return this.#calls.post('PAY_TG_HOL_JSON.set_holidays', body);
  }

  trocaFeriasNew(swap: HolidaySwapForm): Promise<ApiResponse> {
    const body = swap.toData(this.#calls.employee());
    return this.#calls.post('pay_tg_hol_json.new_change_holidays', body);
  }

  async loadDiasUteis(): Promise<ServerRow[]> {
    const reply = this.#calls.read('PAY_TG_JSON.GET_WORK_DAYS_JSON', {
      pv_cad_nre: this.#calls.employee(),
      pv_dt_ini: compactDay(dayjs()),
      pv_dt_fim: compactDay(yearEnd()),
      pv_version: '2',
    });
    const days = await readRows(reply, 'WorkDays');
    this.diasUteis.set(days);
    return days;
  }

  async chgHolidaysAbsJson(from?: unknown): Promise<{ Holidays: HolidayDay[] }> {
    const first = from || dayjs();
    const reply = this.#calls.read('pay_tg_hol_json.get_holidays_chg_abs', {
      pv_dt_ini: compactDay(first),
      pv_year: KelNgDateService.formatDateStatic(first, 'YYYY'),
    });
    return { Holidays: await readRows<HolidayDay>(reply, 'Holidays') };
  }

  // Public API: organisations' own screens use these.

  trocaFerias(change: HolidayChange): Promise<ApiResponse> {
    const params = { ...change.toData(this.#calls.employee()), pv_version: '2' };
    return replyTo(this.#http.get('pay_tg_hol_json.change_holidays_json', params, { write: true }));
  }

  loadHolidaysJson(from?: unknown, to?: unknown): Promise<{ Holidays?: unknown }> {
    const reply = this.#calls.read('pay_tg_json.get_events_list_json', {
      pv_events: 'HOL',
      pv_dt_ini: compactDay(from || dayjs()),
      pv_dt_fim: compactDay(to || yearEnd()),
      pv_version: '2',
    });
    return readFirst(reply, { known: ['Holidays'] });
  }
}
