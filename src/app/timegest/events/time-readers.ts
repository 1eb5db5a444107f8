import { inject, Injector } from '@angular/core';
import type { Dayjs } from 'dayjs';
import {
  catchError,
  combineLatest,
  firstValueFrom,
  map,
  merge,
  of,
  scan,
  type Observable,
} from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ConfigService } from '@core/config/config-service';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import {
  asRows,
  failRead,
  firstIn,
  keyedRowsIn,
  nothingIfUnread,
  readFirst,
  readRecord,
  readRows,
  replyTo,
  rowsIn,
  valueIn,
  type ServerRow,
} from '@core/http/read-reply';
import { afterTheOthers } from '@core/next-turn';
import { KelNgCalendarService } from '@framework/calendar/calendar-service';
import type { WorkDayRecord } from '@framework/calendar/state/day-cells';
import { KelNgUtilService } from '@framework/files/util-service';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import type { MarkingRecord } from '../markings/clock-marking';
import { compactDay } from '../markings/server-day';
import { EVENT_CODES } from './event-codes';
import type {
  CalendarResume,
  EventActionRecord,
  RejectedAbsenceRecord,
  RestBalanceRecord,
  RestCreditRecord,
  TimeEventRecord,
  TimeEventsReply,
} from './event-records';

type Id = string | number;
type Day = Dayjs | Date | string;

const ABSENCES = 'pay_Tg_abs_json.get_absents_list';
const REFUSAL_IS_EMPTY = { refusal: 'empty' } as const;
const EVENT_GROUPS = Object.values(EVENT_CODES).map(({ group }) => group);
const SUMMARY_GROUPS = ['Holidays', 'Absents', 'Extrawork'];
const FORECAST_MAP = 'Mapa_Previsão.pdf';

/**
 * The reads of `TimegestEventsService`. A failed read usually throws a `ReadFailure`, or ends its
 * stream with one. So does a read that the server refuses, except where `REFUSAL_IS_EMPTY` is
 * passed: there the result is empty.
 */
export abstract class TimeReaders {
  readonly #http = inject(HttpApiService);
  readonly #auth = inject(AuthService);
  readonly #config = inject(ConfigService);
  readonly #files = inject(KelNgUtilService);
  readonly #injector = inject(Injector);

  /** The value of `HUX_FENWA_EVENTS`, as it was last read. */
  protected enabledEvents = '';

  checkWorkDay(employee?: Id): Observable<WorkDayRecord[]> {
    const params = { pv_cad_nre: this.#orUser(employee), ...this.#range(), pv_version: '2' };
    return this.#http
      .read('PAY_TG_JSON.GET_WORK_DAYS_JSON', params)
      .pipe(map((reply) => rowsIn<WorkDayRecord>(reply, 'WorkDays')));
  }

  checkNoWorkDay(employee?: Id): Observable<WorkDayRecord[]> {
    const params = { ...this.#range(), pv_cad_nre: this.#orUser(employee) };
    return this.#http
      .read('PAY_TG_JSON.GET_NO_WORK_DAYS_JSON', params)
      .pipe(map((reply) => rowsIn<WorkDayRecord>(reply, 'NoWorkDays')));
  }

  getEventos(employee: Id): Observable<TimeEventsReply> {
    const params = {
      pv_cad_nre: employee,
      ...this.#range(),
      pv_events: this.enabledEvents,
      pv_idx: 'ID',
      pv_version: '2',
    };
    return this.#http.read('pay_tg_json.get_events_list_json', params).pipe(map(eventsIn));
  }

  /**
   * The year's figures, with the balances of compensatory rest and of the hour bank. Emits as soon
   * as the figures and one balance have arrived, and again if the other balance arrives later.
   */
  watchResumos(employee: Id): Observable<CalendarResume> {
    const orIncomplete = (part: Observable<CalendarResume>) =>
      part.pipe(
        catchError((failure) =>
          of<CalendarResume>(nothingIfUnread(failure) ?? { incomplete: true }),
        ),
      );
    const balances = merge(
      orIncomplete(this.#restBalance(employee).pipe(map((Rest) => ({ Rest })))),
      orIncomplete(
        this.#hourBank(employee).pipe(
          map((Bhrs) => ({ Bhrs: Bhrs ?? {} })),
          afterTheOthers(),
        ),
      ),
    ).pipe(scan((known, part) => ({ ...known, ...part })));
    return combineLatest([this.#yearFigures(employee), balances], (figures, known) =>
      Object.assign(figures, known),
    );
  }

  getRestUnused(employee: Id): Promise<RestBalanceRecord[]> {
    const request = this.#http.read('pay_tg_re_json.get_rest_unused', { pv_cad_nre: employee });
    return readRows<RestBalanceRecord>(request, 'RestUnused', REFUSAL_IS_EMPTY);
  }

  async getRestByExtraWork(id: Id): Promise<RestCreditRecord | undefined> {
    const request = this.#http.read('pay_tg_re_json.get_rest_by_extrawork', { pv_exw_id: id });
    return (await readRows<RestCreditRecord>(request, 'Rest'))[0];
  }

  /** `start` and `end` are "YYYYMMDDHHmm". */
  getRestByRestedUsed(start: string, end: string, employee: Id): Promise<RestCreditRecord[]> {
    const params = { pv_dt_ini: start, pv_dt_fim: end, pv_cad_nre: employee };
    const request = this.#http.read('pay_tg_re_json.get_rest_by_rested_used', params);
    return readRows<RestCreditRecord>(request, 'Rest');
  }

  async getEventActions(
    event: { type?: string; status?: string; businessData?: object },
    employee: Id,
  ): Promise<EventActionRecord[]> {
    const reply = await replyTo(
      this.#http.read('PAY_TG_JSON.get_events_actions', {
        pv_id: asText(fieldOf(event.businessData, 'id')),
        pv_event: asText(event.type),
        pv_wfm_status: asText(event.status),
        pv_cad_nre: employee,
      }),
    );
    // eslint-disable-next-line @typescript-eslint/only-throw-error -- callers get the server's own record
    if (valueIn(reply, 'Actions') === undefined) throw firstIn(reply);
    return rowsIn<EventActionRecord>(reply, 'Actions');
  }

  /** Runs an action, such as "procedure?name=value". It changes data, though it's a GET request. */
  doAction(action: string): Promise<ServerRow> {
    const [path, query] = splitAt(action, '?');
    const params = query
      .split('&')
      .filter(Boolean)
      .map((pair) => splitAt(pair, '=').map(decoded))
      .map(([name, value]) => ({ [name]: value }));
    return readFirst(this.#http.get(path, params, { write: true }), { blank: 'fails' });
  }

  getRejectedAbsents(id: Id): Promise<RejectedAbsenceRecord[]> {
    const request = this.#http.read('pay_tg_abs_json.get_rejected_absents', { pv_id: id });
    return readRows<RejectedAbsenceRecord>(request, 'rejected_absents');
  }

  getMarks(employee: Id, day: Day): Promise<MarkingRecord[]> {
    const params = { pv_cad_nre: employee, pv_date: compactDay(day) };
    const request = this.#http.read('pay_tg_ass_mar_json.get_marks', params);
    return readRows<MarkingRecord>(request, 'Marks', REFUSAL_IS_EMPTY);
  }

  getDayResume(employee: Id, day: Day): Promise<ServerRow> {
    const params = { pv_cad_nre: employee, pv_date: compactDay(day) };
    const request = this.#http.read('PAY_TG_ASS_QUAL_JSON.get_resume_by_periods', params);
    return readRecord(request, 'DayResume', { ...REFUSAL_IS_EMPTY, missing: 'empty' });
  }

  /** At most 20 holidays and absences that overlap a period. Sends `start` and `end` unchanged. */
  getHolAbsBetweenDates<T = TimeEventRecord>(employee: Id, start: string, end: string) {
    const request = this.#http.read('pay_tg_json.get_hol_abs_between_dates', {
      pv_type: 'R',
      pv_date_start: start,
      pv_date_end: end,
      pv_cad_nre: employee,
      pv_nr_records: 20,
    });
    return readRows<T>(request, 'records', REFUSAL_IS_EMPTY);
  }

  getAbsentsByDates(start: Day, end: Day, employee: Id): Observable<TimeEventRecord[]> {
    return this.#absences(start, end, { pv_cad_nre: employee });
  }

  getAbsencePrtByKey<T = TimeEventRecord>(id: Id): Promise<T | undefined> {
    return this.#byKey(ABSENCES, 'Absents', id);
  }

  getHolidayPrtByKey<T = TimeEventRecord>(id: Id): Promise<T | undefined> {
    return this.#byKey('pay_Tg_hol_json.get_holidays_list', 'Holidays', id);
  }

  getExtraWorkPrtByKey<T = TimeEventRecord>(id: Id): Promise<T | undefined> {
    return this.#byKey('pay_Tg_ot_json.get_extrawork_list', 'ExtraWork', id);
  }

  getTaskPrtByKey<T = TimeEventRecord>(id: Id): Promise<T | undefined> {
    return this.#byKey('pay_Tg_tsk_json.get_tasks_list', 'Tasks', id);
  }

  /** One request may contain several clockings. */
  getMarcacoesWFPrtByKey<T = ServerRow>(id: Id): Promise<T[]> {
    return this.#allByKey('pay_tg_ass_mar_json.get_marcacoes_wfm', 'MARKS_WFM', id);
  }

  getEscalaHoraria<T = ServerRow>(id: Id): Promise<T[]> {
    return this.#allByKey('pay_tg_ass_json.get_escalas_horarias_wfm', 'ESCALA_HOR', id);
  }

  /** Injected only when needed, since approvals use this class without a calendar. */
  get #calendar(): KelNgCalendarService {
    return this.#injector.get(KelNgCalendarService);
  }

  #range() {
    return {
      pv_dt_ini: this.#calendar.getStartDate().format('YYYYMMDD'),
      pv_dt_fim: this.#calendar.getEndDate().format('YYYYMMDD'),
    };
  }

  #orUser(employee?: Id) {
    return employee || this.#auth.getAuthUser().userCode;
  }

  #yearFigures(employee: Id) {
    const params = { pv_cad_nre: employee, pv_year: this.#calendar.getCalendar().date.year() };
    return this.#http
      .read('pay_tg_json.get_calendar_resume_json', params)
      .pipe(map((reply) => firstIn<CalendarResume>(reply, { known: SUMMARY_GROUPS })));
  }

  #restBalance(employee: Id) {
    return this.#balance<'Rest'>('pay_tg_re_json.get_rest_resume', 'Resume', {
      pv_cad_nre: employee,
    });
  }

  #hourBank(employee: Id) {
    return this.#balance<'Bhrs'>('pay_tg_ot_bhrs_json.get_saldo_bhrs', 'ResumeBhrs', {
      pv_cad_nre: employee,
      pv_data: this.#calendar.getCalendar().date.format('YYYY-MM-DD'),
    });
  }

  #balance<Part extends 'Rest' | 'Bhrs'>(procedure: string, key: string, params: object) {
    return this.#http
      .read(procedure, params)
      .pipe(map((reply) => rowsIn<CalendarResume[Part]>(reply, key).at(0)));
  }

  #absences(start: Day, end: Day, whose = {}): Observable<TimeEventRecord[]> {
    const params = { pv_dt_ini: compactDay(start), pv_dt_fim: compactDay(end), pv_idx: 'ID' };
    return this.#http.read(ABSENCES, { ...params, ...whose }).pipe(
      map((reply) => keyedRowsIn<TimeEventRecord>(reply, 'Absents', REFUSAL_IS_EMPTY)),
      map((entries) => entries.map(([, absence]) => absence)),
    );
  }

  async #allByKey<T>(procedure: string, key: string, id: Id): Promise<T[]> {
    const reply = await replyTo(this.#http.read(procedure, { pv_id: id }));
    return toDecide<T>(reply, valueIn(reply, key, REFUSAL_IS_EMPTY));
  }

  async #byKey<T>(procedure: string, group: string, id: Id): Promise<T | undefined> {
    const reply = await replyTo(this.#http.read(procedure, { pv_id: id, pv_idx: 'ID' }));
    const records = valueIn(reply, group, REFUSAL_IS_EMPTY);
    toDecide(reply, records);
    return toDecide<T>(reply, fieldOf(records, String(id))).at(0);
  }

  // Public API: organisations' own screens use these.

  getResumos(employee: Id): Promise<CalendarResume> {
    return firstValueFrom(this.#yearFigures(employee));
  }

  getRestResume(employee: Id): Promise<CalendarResume['Rest']> {
    return firstValueFrom(this.#restBalance(employee));
  }

  getResumeBhrs(employee: Id): Promise<CalendarResume['Bhrs']> {
    return firstValueFrom(this.#hourBank(employee));
  }

  /**
   * Resolves to the first value of `watchResumos`, which may lack one of the two balances. That
   * balance is added to the same object when it arrives.
   */
  getResumosFull(employee: Id): Promise<CalendarResume> {
    return new Promise((next, error) => this.watchResumos(employee).subscribe({ next, error }));
  }

  /** The absences that can still be justified. */
  getAbsencePrtByDates(start: Day, end: Day): Observable<TimeEventRecord[]> {
    return this.#absences(start, end).pipe(
      map((absences) => absences.filter(({ canBeJustified }) => canBeJustified !== 'N')),
    );
  }

  /** Downloads the forecast map of a group of availability records. */
  async getMapaPrev(id: Id): Promise<void> {
    const api = asText(this.#config.getConfigValue('api'));
    const path = 'gestaoTempo/{client}/{source}/{lang}/disponibilidade/getMapPrevision/';
    const address = api + path + encodeURIComponent(id);
    const file = await firstValueFrom(this.#files.getFile(address, { filename: FORECAST_MAP }));
    if (file) KelNgUtilService.downloadFile(file);
  }
}

/**
 * The events in a reply, by group. Each group contains its records by id, or is "" if it has none.
 */
function eventsIn(reply: ApiResponse): TimeEventsReply {
  const events = firstIn<TimeEventsReply>(reply, { known: EVENT_GROUPS });
  const garbled = EVENT_GROUPS.find((group) => events[group] && typeof events[group] !== 'object');
  return garbled ? failRead(reply, garbled) : events;
}

/**
 * The rows of a request that an approver decides on. Fails on `null` instead of returning an empty
 * list, since the buttons for the decision would then show without the request.
 */
function toDecide<T>(reply: ApiResponse, rows: unknown): T[] {
  return (rows === null ? undefined : asRows<T>(rows)) ?? failRead(reply, 'request');
}

function splitAt(text: string, mark: string): [before: string, after: string] {
  const [before, ...rest] = text.split(mark);
  return [before, rest.join(mark)];
}

/** Decodes the escapes in a URL's query. A "%" that begins no valid escape stays as it is. */
function decoded(text: string): string {
  return text.replace(/(%[\da-f]{2})+/gi, (escapes) => {
    try {
      return decodeURIComponent(escapes);
    } catch {
      return escapes;
    }
  });
}
