import { inject, Injectable } from '@angular/core';
import type { Dayjs } from 'dayjs';
import { defer, firstValueFrom, forkJoin, map, type Observable } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { listed, portionsOf } from '@core/http/portions';
import { asRows, firstIn, ONLY_KEY, recordIn, rowsIn } from '@core/http/read-reply';
import { keptPerPerson, signalPerPerson } from '@core/user-session';
import { KelNgDateService } from '@framework/dates/date-service';
import { SpreadsheetService } from '@framework/files/spreadsheet-service';
import { asText } from '@framework/values/texts';
import { readDay } from '../markings/server-day';
import {
  daysOf,
  injectCalendarLocale,
  periodOf,
  yearsAround,
  type DayList,
  type PeriodMode,
} from '../planner/periods';
import { rootIn, teamIn } from '../planner/teams';
import type { ScheduleRecord } from '../requests/schedule-swap/schedule-swap-request';
import type { ScheduleChange } from './change/schedule-change';
import type { ShiftPlan } from './grid/shift-plan';
import {
  displayText,
  type DailyScheduleOption,
  type ScheduleDays,
  type ScheduleRows,
} from './schedule-records';
import { monthDays, weekOfMonth, yearMonths, type MonthEntry } from './year-layout';

const PACKAGE = 'pay_tg_ass_sch_json';

export const SCHEDULE_USERS_PATH = `${PACKAGE}.get_schedule_colabs_info`;

/**
 * Reads the schedules of employees and the lists of schedules, and saves changes. A failed read
 * throws a `ReadFailure`.
 */
@Injectable({ providedIn: 'root' })
export class HuxNgSchedulesService {
  readonly #http = inject(HttpApiService);
  readonly #auth = inject(AuthService);
  readonly #sheets = inject(SpreadsheetService);
  readonly #locale = injectCalendarLocale();
  readonly #selected = keptPerPerson(() => ({ employee: '', day: '' }));
  #year = { months: [] as MonthEntry[], lastWeekDay: 0 };
  #month: DayList = { days: [], dates: [] };
  #week: DayList = { days: [], dates: [] };

  /** The employee numbers that `getTeam` last read. */
  readonly team = signalPerPerson<string[]>(() => []);

  readonly displaySchedule = (value: unknown) => displayText(value, 'CdHor', 'Desc');
  readonly displayDailySchedule = (value: unknown) => displayText(value, 'CD_HOR_DIARIO', 'DESIG');
  readonly displayUser = (value: unknown) => displayText(value, 'Cod', 'Name');

  /** The signed-in user, then those who report to them. */
  getTeam(): Observable<string[]> {
    const user = this.#user();
    return this.#http.read('pay_man_json.get_chefias_json', { pv_cad_nre: user }).pipe(
      map((reply) => {
        this.team.set([]);
        this.team.set(teamIn(rootIn(reply), user).map(({ nre }) => nre));
        return this.team();
      }),
    );
  }

  /** If `employees` is empty, the server returns everybody, or everybody on that schedule. */
  getScheduleUsers(
    start: string,
    end: string,
    employees: string[],
    scheduleCode = '',
    planning = false,
    scheduleType = '',
  ): Observable<ScheduleRows> {
    const parts = portionsOf(employees, listed('parr_cad_nre')).map((portion) => {
      const params = {
        pv_cd_horario: scheduleCode,
        pv_tp_horario: scheduleType,
        pv_dt_ini: start,
        pv_dt_fim: end,
        pv_param_hor: planning ? 'Y' : 'N',
        ...(portion.length > 0 && { parr_cad_nre: portion }),
      };
      return this.#http.read(SCHEDULE_USERS_PATH, params, { heavy: true }).pipe(map(peopleIn));
    });
    return forkJoin(parts).pipe(map((people) => Object.assign({}, ...people)));
  }

  getScheduleInfo(start: string, end: string, code: string, type = ''): Observable<ScheduleDays> {
    const params = { pv_dt_ini: start, pv_dt_fim: end, pv_tp_horario: type, pv_cd_horario: code };
    return this.#http
      .read(`${PACKAGE}.get_daily_hours`, params)
      .pipe(map((reply) => recordIn<ScheduleDays>(reply, 'Days', { missing: 'empty' })));
  }

  /** `date` is "YYYYMMDD". */
  getSchedules(search: unknown, date: string, type = ''): Observable<ScheduleRecord[]> {
    const params = {
      pv_date: date,
      pv_type: type,
      ...searchFor(this.displaySchedule(search)),
      pv_cad_nre: this.#user(),
    };
    return this.#http
      .read(`${PACKAGE}.get_schedules`, params)
      .pipe(map((reply) => rowsIn<ScheduleRecord>(reply, 'Schedule')));
  }

  getDailySchedules(search: unknown): Observable<DailyScheduleOption[]> {
    return this.#http
      .read(`${PACKAGE}.get_daily_hours_ac`, searchFor(this.displayDailySchedule(search)))
      .pipe(map((reply) => rowsIn<DailyScheduleOption>(reply, 'SCHEDULE')));
  }

  /** Sets the employee and the day, "YYYYMMDD", that the next `set` changes. */
  setSelected(employee: string, day: string): void {
    Object.assign(this.#selected(), { employee, day });
  }

  set(change: ScheduleChange): Promise<ApiResponse> {
    const { employee, day } = this.#selected();
    return this.#write('set_schedule_change', {
      ...change.toData(),
      pv_dt_ini_original: KelNgDateService.getDateStr(readDay(day)),
      pv_cad_nre: employee,
    });
  }

  setDailySchedule(plan: ShiftPlan, scheduleCode: string): Promise<ApiResponse> {
    return this.#write('set_planos_turno', { ...plan.toData(), pv_cd_turno: scheduleCode });
  }

  delDailySchedule(plan: ShiftPlan, scheduleCode: string): Promise<ApiResponse> {
    const body = plan.toDelFormData(scheduleCode);
    return firstValueFrom(this.#http.post(`${PACKAGE}.del_planos_turno`, body, { write: true }));
  }

  /** `undefined` if the file could not be loaded. The user has then already seen an error. */
  doExportExcel(url: string): Observable<File | undefined> {
    return defer(() => this.#sheets.get(url, 'Consulta_Eventos'));
  }

  #user(): string {
    return asText(this.#auth.getAuthUser().userCode);
  }

  #write(procedure: string, params: Record<string, string | number>): Promise<ApiResponse> {
    return firstValueFrom(this.#http.get(`${PACKAGE}.${procedure}`, params, { write: true }));
  }

  // Public API: organisations' own screens use these.

  makeYears(date: Dayjs): number[] {
    return yearsAround(date);
  }

  makeMonths(date: Dayjs, mode: PeriodMode): void {
    this.#year = yearMonths(date, mode, this.#locale());
  }

  getMonthsInYear(): MonthEntry[] {
    return this.#year.months;
  }

  getLastWeekDay(): number {
    return this.#year.lastWeekDay;
  }

  makeDays(date: Dayjs, mode: PeriodMode): void {
    this.#month = monthDays(date, mode, this.#locale().firstWeekday);
  }

  getDaysInMonth(): DayList {
    return this.#month;
  }

  makeWeek(date: Dayjs): void {
    this.#week = daysOf(periodOf(date, 'W', this.#locale().firstWeekday));
  }

  getDaysInWeek(): DayList {
    return this.#week;
  }

  weekOfMonth(date: Dayjs): number {
    return weekOfMonth(date, this.#locale().firstWeekday);
  }
}

/**
 * The employees in a reply: the only value in its record, whatever its key. If the record has
 * several values, the reply's list is returned instead.
 */
function peopleIn(reply: ApiResponse): ScheduleRows {
  const [people, ...others] = Object.values(firstIn(reply));
  if (others.length) return { ...(reply.message as object) };
  if (asRows(people)?.length === 0) return {};
  return recordIn<ScheduleRows>(reply, ONLY_KEY);
}

/** A number is searched for among the codes as well. */
function searchFor(text: string) {
  return { pv_search: text, pv_cod_hor: Number.isNaN(Number(text)) ? '' : text };
}
