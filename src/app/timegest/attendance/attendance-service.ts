import { inject, Injectable } from '@angular/core';
import dayjs, { type Dayjs } from 'dayjs';
import { firstValueFrom, map, Subject, type Observable } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { multipart } from '@core/http/multipart';
import {
  asRows,
  failRead,
  keyedRowsIn,
  nothingIfUnread,
  readRows,
  readValue,
  replyTo,
  valueIn,
  type ServerRow,
} from '@core/http/read-reply';
import { injectSaveText, toSaveResult, type SaveResult } from '@core/http/save-result';
import { isRecord } from '@core/is-record';
import { keptPerPerson } from '@core/user-session';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import type { ClockMarking, MarkingRecord } from '../markings/clock-marking';
import { compactDay } from '../markings/server-day';
import type { AttendanceDay, AttendanceSummary } from './attendance-figures';
import { RequestCalls } from '../requests/frame/request-calls';
import type { ScheduleSwapRequest } from '../requests/schedule-swap/schedule-swap-request';

type Employee = string | number | null | undefined;
type Day = Dayjs | Date | string;

const SUMMARY = 'pay_tg_ass_qual_json.get_resumos_flexiveis_json';
const REFUSAL_IS_EMPTY = { refusal: 'empty' } as const;

/**
 * An employee's markings and attendance figures. If the server refuses a read, the result is empty;
 * any other failure throws a `ReadFailure`, except in `getMarksArray`.
 */
@Injectable()
export class AttendanceService {
  readonly #http = inject(HttpApiService);
  readonly #auth = inject(AuthService);
  readonly #colleague = inject(KelColaboradorService);
  readonly #calls = inject(RequestCalls);
  readonly #saveText = injectSaveText();
  readonly #modes = new Subject<number>();
  readonly #created = dayjs();
  readonly #kept = keptPerPerson(() => ({
    qualificationDay: undefined as Day | undefined,
    mode: 1,
    start: this.#created.startOf('month') as Day,
    end: this.#created as Day,
    markings: undefined as Record<string, MarkingRecord[][]> | undefined,
    markResume: undefined as AttendanceDay | undefined,
  }));

  async getResumos(employee: Employee, start: unknown, end: unknown): Promise<AttendanceSummary> {
    const request = this.#http.read(SUMMARY, {
      pv_cad_nre: this.#orUser(employee),
      pv_dt_end: compactDay(end),
      pv_dt_start: compactDay(start),
    });
    const reply = await replyTo(request);
    return Object.fromEntries(keyedRowsIn<AttendanceDay>(reply, 'Resume', REFUSAL_IS_EMPTY));
  }

  getMarks(employee: Employee, day: Day): Promise<MarkingRecord[]> {
    const request = this.#http.read('pay_tg_ass_mar_json.get_marks', this.#about(employee, day));
    return readRows<MarkingRecord>(request, 'Marks', REFUSAL_IS_EMPTY);
  }

  /** The selected employee's markings, by day, for the last five days that have any. */
  getMarksList(): Observable<unknown[]> {
    const params = { pv_cad_nre: this.#colleague.getSelectedOrOwn(), pv_nr_dias: 5, pv_nr_pag: 1 };
    return this.#http.read('pay_tg_ass_mar_json.get_last_marks', params).pipe(
      map((reply) => {
        const days = valueIn(reply, 'Marks', REFUSAL_IS_EMPTY);
        // A list, or an object with a key for each day.
        return asRows(days) ? Object.values(days ?? {}) : failRead(reply, 'Marks');
      }),
    );
  }

  async setMarcacoes(marking: ClockMarking): Promise<SaveResult> {
    const params = { ...marking.toData(), pv_cad_nre: this.#calls.employee(), pv_status: 'U' };
    return this.#result(await this.#write('pay_Tg_ass_mar_json.set_marks_sub', params));
  }

  #orUser(employee: Employee) {
    return employee || this.#auth.getAuthUser().userCode;
  }

  #about(employee: Employee, day: Day) {
    return { pv_cad_nre: this.#orUser(employee), pv_date: compactDay(day) };
  }

  #write(procedure: string, params: object): Promise<ApiResponse> {
    return firstValueFrom(this.#http.get(procedure, params, { write: true }));
  }

  /**
   * A successful reply contains a record with a `text`; a failed one mostly contains only the text.
   */
  #result(reply: ApiResponse): SaveResult {
    const result = toSaveResult(reply);
    const [first] = reply.message;
    const text = isRecord(first) && !result.unconfirmed && asText(first['text']);
    return { status: result.status, text: text || this.#saveText(result) };
  }

  // Public API: organisations' own screens use these.

  getResumosbyDay(employee: Employee, day: Day): Promise<unknown> {
    return this.#value(SUMMARY, 'records', {
      pv_cad_nre: this.#orUser(employee),
      pv_dt_end: compactDay(day),
      pv_dt_start: compactDay(day),
      pv_type: 'G',
    });
  }

  getScheduleInfo(employee: Employee, day: Day): Promise<unknown> {
    const params = this.#about(employee, day);
    return this.#value('pay_tg_ass_SCH_json.get_schedule_info', 'InfoSchedule', params);
  }

  /** The markings of each day that has any, in the order in which the replies arrive. */
  async getMarksArray(employee: Employee, days: (Day | AttendanceDay)[]) {
    const lists: MarkingRecord[][] = [];
    const kept = this.#kept();
    let answeredLast = '';
    const read = async (entry: Day | AttendanceDay) => {
      const day = compactDay(fieldOf(entry, 'MarkDate') || entry);
      const markings = await this.getMarks(asText(employee), day).catch(nothingIfUnread);
      if (markings?.length) lists.push(markings);
      answeredLast = day;
    };
    await Promise.all(days.map(read));
    if (days.length) kept.markings = { [answeredLast]: lists };
    return lists;
  }

  getLogQualificacao(employee: Employee, day: Day): Promise<unknown> {
    const params = this.#about(employee, day);
    return this.#value('PAY_TG_ASS_QUAL_JSON.GET_PAY_TG_ASS_QUAL_LOG_JSON', 'QualLog', params);
  }

  getDayResume(employee: Employee, day: Day): Promise<unknown> {
    const params = this.#about(employee, day);
    return this.#value('PAY_TG_ASS_QUAL_JSON.get_resume_by_periods', 'DayResume', params);
  }

  getSchedules(employee: Employee, day: Day, type = '', search = ''): Promise<unknown> {
    const params = { ...this.#about(employee, day), pv_type: type, pv_search: search };
    return this.#value('PAY_TG_ASS_sch_JSON.get_schedules', 'Schedule', params);
  }

  /** `day` must be "YYYYMMDD": unlike the other methods, this one doesn't convert it. */
  getHorarioColab(employee: Employee, day: string): Promise<unknown> {
    const params = { pv_cad_nre: this.#orUser(employee), pv_date: day };
    return this.#value('pay_tg_ass_sch_json.get_schedule_colab', 'Schedule', params);
  }

  getRegrasFlex(search = ''): Promise<ServerRow[]> {
    const params = { pv_search: search };
    const request = this.#http.read('pay_tg_ass_sch_json.get_regras_flexibilidade', params);
    return readRows(request, 'REGRAS_FLEX', REFUSAL_IS_EMPTY);
  }

  setTrocaHorario(request: Pick<ScheduleSwapRequest, 'toParams'>): Promise<ApiResponse> {
    const params = { ...request.toParams(), pv_cad_nre: this.#calls.employee() };
    return this.#write('pay_tg_ass_sch_json.set_schedule_change', params);
  }

  async setChangeStatusQual(id: string | number, status: string): Promise<SaveResult> {
    const params = { pv_id: id, pv_status: status };
    return this.#result(await this.#write('pay_tg_ass_qual_json.change_log_status', params));
  }

  ignoreMarks(markings: MarkingRecord[]): Promise<ApiResponse> {
    const body = multipart({ parr_id: markings.map(({ ID }) => ID) });
    return firstValueFrom(
      this.#http.post('pay_Tg_ass_mar_json.ignore_marks', body, { write: true }),
    );
  }

  setMode(mode: number): void {
    this.#kept().mode = mode;
    this.#modes.next(mode);
  }

  setDataFim(day: Day): void {
    this.#kept().end = day;
  }

  getDataFim(): Day {
    return this.#kept().end;
  }

  getSelectedMarcacao(): Record<string, MarkingRecord[][]> | undefined {
    return this.#kept().markings;
  }

  setDiaQualificacao(day: Day): void {
    this.#kept().qualificationDay = day;
  }

  getDiaQualificacao(): Day | undefined {
    return this.#kept().qualificationDay;
  }

  getSelectedMode(): Observable<number> {
    return this.#modes.asObservable();
  }

  getCurrentSelectedMode(): number {
    return this.#kept().mode;
  }

  setDataInicio(day: Day): void {
    this.#kept().start = day;
  }

  getDataInicio(): Day {
    return this.#kept().start;
  }

  setSelectedMarkResume(resume: AttendanceDay): void {
    this.#kept().markResume = resume;
  }

  getSelectedMarkResume(): AttendanceDay | undefined {
    return this.#kept().markResume;
  }

  #value(procedure: string, key: string, params: object): Promise<unknown> {
    return readValue(this.#http.read(procedure, params), key, REFUSAL_IS_EMPTY);
  }
}
