import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, type Observable } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { isGood, isRefusal, type ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { asRows, failRead, type ServerRow } from '@core/http/read-reply';
import { keptPerPerson } from '@core/user-session';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import type {
  AvailabilityList,
  AvailabilityRecord,
  AvailabilityRule,
} from './availability-records';

type Given = string | number | null;

interface JsonForm {
  toJsonData(): object;
}

const FAMILY = 'gestaoTempo/{client}/{source}/{lang}/disponibilidade/';

/** The reply's first record, which may be a list. `undefined` if the server refused the request. */
function firstOf(reply: ApiResponse): unknown {
  if (isRefusal(reply)) return undefined;
  return isGood(reply) && !reply.withoutEnvelope ? reply.message[0] : failRead(reply, 'records');
}

const listOf = <T>(reply: ApiResponse, rows = firstOf(reply)): T[] =>
  asRows<T>(rows) ?? failRead(reply, 'rows');

/**
 * Availability records and their groups. If the server refuses a read, the result is empty; any
 * other failure ends the stream with a `ReadFailure`.
 */
@Injectable({ providedIn: 'root' })
export class AvailabilityService {
  readonly #http = inject(HttpApiService);
  readonly #config = inject(ConfigService);
  readonly #kept = keptPerPerson(() => ({
    manager: undefined as Given | undefined,
    group: undefined as Given | undefined,
    tab: 0,
    extraWorkTab: 0,
    rosterTab: 0,
  }));

  set(form: JsonForm): Promise<ApiResponse> {
    return this.#post('setRecordDisp', form.toJsonData());
  }

  getRegras(search?: Given, type?: Given, id?: Given): Observable<AvailabilityRule[]> {
    const body = { id: id ?? '', type: type ?? '', search: search ?? '' };
    return this.#http
      .post(this.#path('paramAC'), body, { write: false })
      .pipe(map((reply) => listOf(reply)));
  }

  getDispoRecords(
    cadNreMan?: Given,
    avaiGroupId?: Given,
    availType?: Given,
    recId?: Given,
  ): Observable<AvailabilityRecord[]> {
    return this.#http
      .read(this.#path('getDispRecords'), {
        cadNreMan: asText(cadNreMan),
        availType: asText(availType),
        avaiGroupId: asText(avaiGroupId),
        recId: asText(recId),
      })
      .pipe(map((reply) => listOf(reply)));
  }

  rejeitarDispRecord(list: AvailabilityList): Promise<ApiResponse> {
    return this.#post('rejDispRecord', list.toIdsData());
  }

  #path(operation: string, family = FAMILY): string {
    return (this.#config.getConfigValue('api') ?? '') + family + operation;
  }

  #post(operation: string, body: object, family?: string): Promise<ApiResponse> {
    return firstValueFrom(this.#http.post(this.#path(operation, family), body, { write: true }));
  }

  // Public API: organisations' own screens use these.

  criarGrupo(list: AvailabilityList, desc: string | undefined, availType: string, reject = false) {
    const body = list.toIdsDataGroup(desc, availType);
    return this.#post(reject ? 'rejeitarRecords' : 'criarGrupo', body);
  }

  removeDispRecord(list: AvailabilityList): Promise<ApiResponse> {
    return this.#post('removeDispRecordGroup', list.toIdsData());
  }

  delDispRecord(list: AvailabilityList): Promise<ApiResponse> {
    return this.#post('deleteDispRecord', list.toIdsData());
  }

  changeStatusDispRecord({ id }: Pick<AvailabilityRecord, 'id'>): Promise<ApiResponse> {
    // The server expects one more slash before this path than before the others.
    return this.#post('changeAvailRecordStatus', { id: asText(id), status: 'T' }, `/${FAMILY}`);
  }

  getAvailGroups(availType: string, grpWfmStatus?: string, recordsStatus?: string) {
    return this.#http
      .read(this.#path('getAvailGroupsRecords'), {
        availType,
        ...(grpWfmStatus && { grpWfmStatus }),
        ...(recordsStatus && { recordsStatus }),
      })
      .pipe(map(firstOf));
  }

  changeDespacho(form: JsonForm): Promise<ApiResponse> {
    const path = this.#path('changeDespacho');
    return firstValueFrom(this.#http.put(path, form.toJsonData(), { write: true }));
  }

  getAccoesProcess(id: string | number): Observable<ServerRow[]> {
    return this.#http
      .read('wfui_service_json.get_actions_process', { pv_wfm_ins_mdl_id: id })
      .pipe(map((reply) => listOf(reply, fieldOf(firstOf(reply), 'Actions') ?? '')));
  }

  setIndexTab(index: number): void {
    this.#kept().tab = index;
  }

  getIndexTab(): number {
    return this.#kept().tab;
  }

  setNrMan(employee: Given): void {
    this.#kept().manager = employee;
  }

  getNrMan(): Given | undefined {
    return this.#kept().manager;
  }

  setIdGrp(id: Given): void {
    this.#kept().group = id;
  }

  getIdGrp(): Given | undefined {
    return this.#kept().group;
  }

  setIndexTabAnaTS(index: number): void {
    this.#kept().extraWorkTab = index;
  }

  getIndexTabAnaTS(): number {
    return this.#kept().extraWorkTab;
  }

  setIndexTabAnaEP(index: number): void {
    this.#kept().rosterTab = index;
  }

  getIndexTabAnaEP(): number {
    return this.#kept().rosterTab;
  }
}
