import { inject, Injectable } from '@angular/core';
import type { ApiResponse } from '@core/http/api-response';
import { readRows } from '@core/http/read-reply';
import { keptPerPerson, signalPerPerson } from '@core/user-session';
import { asText } from '@framework/values/texts';
import { compactDay } from '../../markings/server-day';
import { RequestCalls } from '../frame/request-calls';
import type {
  CurrentSchedule,
  FlexRuleRecord,
  ScheduleRecord,
  ScheduleSwapRequest,
} from './schedule-swap-request';

@Injectable()
export class ScheduleSwapService {
  readonly #calls = inject(RequestCalls);
  readonly #current = keptPerPerson(() => ({ code: '', type: '', updated: false }));

  /** The schedules that the last search found. */
  readonly schedules = signalPerPerson<ScheduleRecord[]>(() => []);

  setTrocaHorario(request: ScheduleSwapRequest): Promise<ApiResponse> {
    const body = request.toData(this.#calls.employee());
    return this.#calls.post('pay_tg_ass_json.set_escalas_horarias_wfm', body);
  }

  async getSchedules(employee: string, day: unknown, type = '', search = '') {
    const reply = this.#calls.read('PAY_TG_ASS_sch_JSON.get_schedules', {
      pv_cad_nre: employee,
      pv_date: compactDay(day),
      pv_type: type,
      pv_search: search,
    });
    const schedules = await readRows<ScheduleRecord>(reply, 'Schedule');
    this.schedules.set(schedules);
    return schedules;
  }

  /** `undefined` if a successful reply names no schedule. */
  async getHorarioColab(employee: string, day: unknown): Promise<CurrentSchedule | undefined> {
    const params = { pv_cad_nre: employee, pv_date: compactDay(day) };
    const reply = this.#calls.read('pay_tg_ass_sch_json.get_schedule_colab', params);
    return (await readRows<CurrentSchedule>(reply, 'Schedule')).at(0);
  }

  getRegrasFlex(search = ''): Promise<FlexRuleRecord[]> {
    const reply = this.#calls.read('pay_tg_ass_sch_json.get_regras_flexibilidade', {
      pv_search: search,
    });
    return readRows(reply, 'REGRAS_FLEX');
  }

  // Public API: organisations' own screens use these.

  /** Stores the employee's schedule on that day, which the methods below return. */
  async getCodTpFrom(day: unknown): Promise<void> {
    const schedule = await this.getHorarioColab(this.#calls.employee(), day);
    this.setCodFrom(asText(schedule?.Code));
    this.setTpFrom(asText(schedule?.Type));
    this.setUpd(true);
  }

  setCodFrom(code: string): void {
    this.#current().code = code;
  }

  getCodFrom(): string {
    return this.#current().code;
  }

  setTpFrom(type: string): void {
    this.#current().type = type;
  }

  getTpFrom(): string {
    return this.#current().type;
  }

  setUpd(updated: boolean): void {
    this.#current().updated = updated;
  }

  getUpd(): boolean {
    return this.#current().updated;
  }
}
