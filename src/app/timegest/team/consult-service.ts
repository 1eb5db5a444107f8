import { HttpHeaders } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { Dayjs } from 'dayjs';
import { catchError, EMPTY, forkJoin, map, type Observable, type OperatorFunction } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import type { ApiResponse, QueryParams } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { listed, portionsOf } from '@core/http/portions';
import { firstIn, nothingIfUnread, replyTo, rowsIn, type ServerRow } from '@core/http/read-reply';
import { isRecord } from '@core/is-record';
import { Latest } from '@core/latest';
import { keptPerPerson } from '@core/user-session';
import type { CalendarLocale } from '@framework/calendar/state/calendar-locale';
import { KelNgUtilService } from '@framework/files/util-service';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';
import {
  EVENTS_PARAMETER,
  KelNgParametersService,
} from '@framework/lookups/domains/parameters-service';
import { sameEmployee } from '@framework/values/employee-number';
import { asText } from '@framework/values/texts';
import { cutEventCodes } from '../events/event-codes';
import { compactDay } from '../markings/server-day';
import {
  daysOf,
  injectCalendarLocale,
  periodOf,
  yearsAround,
  type DayList,
  type PeriodMode,
} from '../planner/periods';
import { rootIn, teamIn } from '../planner/teams';
import { getEventClass, getEventCode, getEventDesc } from './consult-codes';
import { isReadable } from './day-events';
import {
  plansAvailability,
  type BulkEventAction,
  type ConsultEventsReply,
  type EventsConsultType,
  type TeamMemberRow,
} from './consult-records';

export type ConsultMonth = DayList & { name: string; shortMonth: string };

/** All months of the date's year. */
export function monthsOf(date: Dayjs, locale: CalendarLocale): ConsultMonth[] {
  return locale.monthNames.map((name, month) => ({
    name,
    shortMonth: locale.monthsShort[month].toUpperCase(),
    ...daysOf(periodOf(date.month(month), 'M', locale.firstWeekday)),
  }));
}

const PLANNING_CODES = ['DISPP', 'DISPC', 'DISPA', 'DISPE', 'DISPN', 'SCH', 'ABS', 'EXW', 'HOL'];
const SPREADSHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/**
 * After a failed read, the stream completes without a value. The user has already seen an error.
 */
function unlessUnread<T, R>(read: (reply: T) => R): OperatorFunction<T, R> {
  return (replies) =>
    replies.pipe(
      map(read),
      catchError((failure) => nothingIfUnread(failure) ?? EMPTY),
    );
}

/**
 * The employees in a reply: the only value of its record. If the record has several values, returns
 * something that `isReadable` rejects. Throws if there is no record, since an empty result would
 * look as if nobody were away.
 */
function peopleIn(reply: ApiResponse): unknown {
  const values = Object.values(firstIn(reply, { blank: 'fails' }));
  const people = values.length === 1 ? values[0] : reply.message;
  return people === '' ? {} : people;
}

/**
 * Joins the replies about parts of the employees. If one of them is unreadable, returns only that
 * one, so that the caller notices.
 */
function together(parts: unknown[]): ConsultEventsReply {
  const garbled = parts.filter((part) => !isReadable(part));
  return garbled.length ? (garbled[0] as ServerRow) : Object.assign({}, ...parts.filter(isRecord));
}

/**
 * Reads the events of a group of employees, and runs bulk actions on them. Keeps the type, event
 * codes and team of only one screen: the next screen replaces them.
 */
@Injectable({ providedIn: 'root' })
export class HuxNgEventsService {
  readonly #http = inject(HttpApiService);
  readonly #auth = inject(AuthService);
  readonly #domains = inject(DomainsParamsService);
  readonly #parameters = inject(KelNgParametersService);
  readonly #files = inject(KelNgUtilService);
  readonly #locale = injectCalendarLocale();
  readonly #inits = new Latest();

  readonly #held = keptPerPerson(() => ({
    type: 'F' as EventsConsultType,
    codes: [] as string[],
    enabledEvents: '',
    members: [] as TeamMemberRow[],
    selectedMembers: [] as TeamMemberRow[],
    months: [] as ConsultMonth[],
    week: { days: [], dates: [] } as DayList,
    years: [] as number[],
    auxService: undefined as unknown,
    selectedEmployee: undefined as unknown,
  }));

  readonly getEventDesc = getEventDesc;
  readonly getEventCode = getEventCode;
  readonly getEventClass = getEventClass;

  setType(type: EventsConsultType): void {
    this.#held().type = type;
  }

  /**
   * Loads the codes of the events that the current type shows. `false` if they could not be read.
   */
  async init(): Promise<boolean> {
    const [held, isLatest] = [this.#held(), this.#inits.begin()];
    held.codes = [];
    const own = await this.#readCodes(held.type);
    if (isLatest()) held.codes = [...(own ?? []), 'FER'];
    return !!own;
  }

  /** `undefined` if the parameter could not be read. */
  async getEventTypes(): Promise<string[] | undefined> {
    const text = await this.#parameters.readParameter(EVENTS_PARAMETER);
    return text === undefined ? undefined : cutEventCodes((this.#held().enabledEvents = text));
  }

  getEvents(): string[] {
    const { type, codes } = this.#held();
    return plansAvailability(type) ? [...codes, ...PLANNING_CODES] : codes;
  }

  /**
   * The employee numbers of a team: the leader, then those who report to the leader. The signed-in
   * user is only included as the leader. For planning availability, the leader is left out unless
   * that is `employee`.
   */
  getTeam(employee: string, type: EventsConsultType): Observable<string[]> {
    this.#held().members = [];
    return this.#http.read('pay_man_json.get_chef_public_consult', { pv_cad_nre: employee }).pipe(
      unlessUnread((reply) => {
        const isBlank = reply.status > 0 && !reply.withoutEnvelope && !reply.message[0];
        const root = isBlank ? {} : rootIn(reply);
        const [leader, ...others] = teamIn(root, employee);
        // Availability is planned for one's own people and one's peers, never for one's leader.
        const hasLeader =
          leader && (sameEmployee(leader.nre, employee) || !plansAvailability(type));
        const team = others.filter(({ nre }) => !sameEmployee(nre, this.#user()));
        if (hasLeader) team.unshift(leader);
        this.#held().members = team.map(({ nre, name, photoUrl }) => ({
          CAD_NRE_EMPLOYEE: nre,
          CAD_NRE_EMPLOYEE_NOME_COMP: name,
          PHOTOURL: photoUrl,
        }));
        return team.map(({ nre }) => nre);
      }),
    );
  }

  getTeamMembersAc(): TeamMemberRow[] {
    return this.#held().members;
  }

  /** The employees for whom the availability form is opened. */
  getTeamMembersSel(): TeamMemberRow[] {
    return this.#held().selectedMembers;
  }

  setTeamMembersSel(rows: TeamMemberRow[]): void {
    this.#held().selectedMembers = rows;
  }

  getEstruturas(employee: string, search: string): Observable<ServerRow[]> {
    const params = { pv_cad_nre: employee, pv_search: search };
    return this.#list('erp_tesq_company_json.get_tesq_estruturas', params, 'TESQ_ESTRUTURAS');
  }

  getEstabelecimentos(employee: string, search: string): Observable<ServerRow[]> {
    const path = 'erp_tesq_company_json.get_tesq_estabelecimentos_json';
    return this.#list(path, { pv_cad_nre: employee, pv_search: search }, 'ESTABELECIMENTOS');
  }

  getAreasFuncionais(search: string): Observable<ServerRow[]> {
    const path = 'erp_tesq_company_json.get_areas_funcionais_json';
    return this.#list(path, { pv_search: search }, 'AREAS_FUNCIONAIS');
  }

  getUsers(employee: string, search: string, structure = '', establishment = '', area = '') {
    const params = {
      pv_cad_nre: employee,
      pv_search: search,
      pv_cd_estrutura: structure,
      pv_cd_estab: establishment,
      pv_cd_areaf: area,
    };
    return this.#list<TeamMemberRow>('pay_man_json.get_hol_all_employees', params, 'EMPLOYEES');
  }

  getUsersManager(employee: string | undefined, search: string) {
    const params = { pv_cad_nre: employee || this.#user(), pv_search: search };
    return this.#list<TeamMemberRow>('PAY_MAN_JSON.GET_ALL_EMPS_MANAGED', params, 'EMPLOYEES');
  }

  getPublicEvents(first: string, last: string, employees: readonly string[]) {
    const codes = this.#held().codes.join('');
    return this.#consult('pay_tg_json.get_public_consult', [first, last], employees, codes);
  }

  getDisponEvents(first: string, last: string, employees: readonly string[]) {
    const path = 'pay_tg_json.get_plan_dispon_consult';
    return this.#consult(path, [first, last], employees, 'DISPOHOLABSEXW');
  }

  getAllEventsAction(date: Dayjs, employees: readonly string[] | undefined, mode: PeriodMode) {
    const [first, last] = this.#periodOf(date, mode).map(compactDay);
    const lists = portionsOf(employees ?? [], listed('PARR_CAD_NRE')).map((portion) => {
      const params = {
        parr_events: this.#held().codes,
        ...(portion.length && { PARR_CAD_NRE: portion }),
        pv_date_start: first,
        PV_DATE_END: last,
      };
      return this.#list<BulkEventAction>('pay_tg_json.get_all_events_actions', params, 'Actions');
    });
    // Employees are requested in portions: show an action only once if several replies offer it.
    return forkJoin(lists).pipe(
      map((all) => [
        ...new Map(all.flat().map((one) => [`${one.id}:${one.action}`, one])).values(),
      ]),
    );
  }

  async setEventAction(
    first: Dayjs | string,
    last: Dayjs | string,
    employees: readonly string[],
    action: string | undefined,
  ): Promise<ApiResponse> {
    if (!action || !employees.length) throw new Error('A bulk action needs a path and employees.');
    const params = {
      parr_cad_nre: employees,
      pv_dt_ini: compactDay(first),
      pv_dt_fim: compactDay(last),
    };
    return replyTo(this.#http.get(action, params, { write: true }));
  }

  async #readCodes(type: EventsConsultType): Promise<string[] | undefined> {
    if (type === 'GE') return this.getEventTypes();
    if (type !== 'F') return [];
    const { values, failed } = await this.#domains.getDomain('PAY_TG_PUBLIC_CONSULT_EVENTS');
    return failed ? undefined : values.filter(({ enabled }) => enabled).map(({ value }) => value);
  }

  #consult(path: string, [first, last]: string[], employees: readonly string[], codes: string) {
    const parts = portionsOf(employees, listed('parr_cad_nre')).map((portion) => {
      const params = {
        parr_cad_nre: portion,
        pv_dt_ini: first,
        pv_dt_fim: last,
        pv_events: codes,
        pv_idx: 'ID',
      };
      return this.#http.read(path, params, { heavy: true }).pipe(map(peopleIn));
    });
    return forkJoin(parts).pipe(unlessUnread(together));
  }

  #list<T = ServerRow>(path: string, params: QueryParams, key: string): Observable<T[]> {
    return this.#http.read(path, params).pipe(unlessUnread((reply) => rowsIn<T>(reply, key)));
  }

  #periodOf(date: Dayjs, mode: PeriodMode): [Dayjs, Dayjs] {
    return periodOf(date, mode, this.#locale().firstWeekday);
  }

  #user(): string {
    return asText(this.#auth.getAuthUser().userCode);
  }

  // Public API: organisations' own screens use these.

  /** `undefined` after a failure. */
  doExportExcel(address: string): Observable<File | undefined> {
    const headers = new HttpHeaders({ 'Content-Type': 'application/json' });
    const file = { filename: 'Consulta_Eventos', mimetype: SPREADSHEET, headers };
    return this.#files.getFile(address, file);
  }

  getSelectedColaborador(): unknown {
    return this.#held().selectedEmployee;
  }

  makeMonths(date: Dayjs): void {
    this.#held().months = monthsOf(date, this.#locale());
  }

  getMonths(): ConsultMonth[] {
    return this.#held().months;
  }

  makeWeek(date: Dayjs): void {
    this.#held().week = daysOf(this.#periodOf(date, 'W'));
  }

  getDaysInWeek(): DayList {
    return this.#held().week;
  }

  makeYears(date: Dayjs): void {
    this.#held().years = yearsAround(date);
  }

  getYears(): number[] {
    return this.#held().years;
  }

  setAuxService(service: unknown): void {
    this.#held().auxService = service;
  }

  getAuxService(): unknown {
    return this.#held().auxService;
  }

  setSelectedColaborador(employee: unknown): void {
    this.#held().selectedEmployee = employee;
  }
}
