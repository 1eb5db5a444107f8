import { computed, inject, Injectable, signal } from '@angular/core';
import { defer, filter, map, mergeMap, of, type Observable } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { tellUnreadable, type ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { injectTellSave, readSave } from '@core/http/save-result';
import { isRecord } from '@core/is-record';
import { SpreadsheetService } from '@framework/files/spreadsheet-service';
import { fieldOf } from '@framework/values/field-of';
import type { DatatableFilterColumnList } from './rules/filter-column';
import type { DatatableColumnConfig, DatatableRow } from './rules/grid-config';
import { operatorTable, type DatatableOperator } from './rules/operators';
import {
  toPersonalFilterList,
  type DatatablePersonalFilter,
  type DatatablePersonalFilterList,
} from './rules/personal-filter';
import { DatatablePreferences } from './rules/preferences';

export interface DatatableStartUpFilter {
  prop: string;
  value?: unknown;
  /** The operator's symbol, such as ">=". */
  op?: string;
}

export interface DatatableRowsSource {
  url: string;
  /** Sent with every request for rows, and with an export. */
  data: object | object[];
  exportName: string;
  startUpFilters: DatatableStartUpFilter[];
}

/** With `failed`, the list is empty because it could not be read. */
export type RowList = DatatableRow[] & { failed?: true };

const PROCEDURES = 'vormi_usr_prefs_json';
const PREFERENCES = 'fw/{client}/{source}/gridsPrefs';
const SETS = `${PREFERENCES}/templates`;
const WRITE = { write: 'unseen' } as const;
const HEAVY_READ = { heavy: true, write: false } as const;

/** One grid's requests, provided by the grid's screen. The observables never emit an error. */
@Injectable()
export class DatatableService {
  readonly #config = inject(ConfigService);
  readonly #http = inject(HttpApiService);
  readonly #spreadsheets = inject(SpreadsheetService);
  readonly #tell = injectTellSave();

  readonly #table = ownTexts({ pt: operatorTable('pt'), en: operatorTable('en') });
  readonly #displays = signal<Record<string, string>>({});
  readonly #operators = computed(() =>
    this.#table().map((op) => ({ ...op, display: this.#displays()[op.name] ?? op.display })),
  );
  #source: DatatableRowsSource = { url: '', data: [], exportName: 'export', startUpFilters: [] };
  #columns: readonly DatatableColumnConfig[] = [];
  #override?: string;

  getOperators(): DatatableOperator[] {
    return this.#operators();
  }

  getRowsService(): DatatableRowsSource {
    return this.#source;
  }

  setRowsService(
    url: string,
    data: DatatableRowsSource['data'],
    exportName?: string,
    startUpFilters = this.#source.startUpFilters,
  ): void {
    this.#source = { url, data, exportName: exportName || this.#source.exportName, startUpFilters };
  }

  setColumnsConfig(columns: readonly DatatableColumnConfig[]): void {
    this.#columns = columns;
  }

  /** With "node", rows and exports use REST at `api`, whatever kind of server is configured. */
  setOverrideServices(kind: string): void {
    this.#override = kind;
  }

  /** Whether rows and exports use REST ("node") instead of stored procedures. */
  isNode(): boolean {
    return this.#override === 'node' || this.#isNodeServer();
  }

  hasPreferences(): boolean {
    return !!this.#config.getConfigValue('datatablePrefs');
  }

  addExtraData<T extends object>(target: T, data?: DatatableRowsSource['data']): T {
    return Object.assign(target, ...[data ?? []].flat());
  }

  /** `page` counts from 1. Without `list`, requests all rows. */
  getRows(page: number, size: number, list?: DatatableFilterColumnList): Observable<RowList> {
    const { url, data } = this.#source;
    const address = this.#endPoints().outer + url;
    const operators = this.getOperators();
    if (this.isNode()) {
      const paged = list ? { ...list.toJsonData(operators), nRecords: size, nPage: page } : {};
      const body = this.addExtraData(paged, data);
      const reply = this.#http.post(address, Object.keys(body).length ? body : '', HEAVY_READ);
      return this.#http
        .followRead(reply, address, body)
        .pipe(map((answer) => this.#toRows(answer, answer.message[0])));
    }
    const params = [data].flat().filter((extra) => Object.keys(extra).length);
    if (list) {
      const numbers = this.#columns.filter(({ type }) => type === 'number');
      params.push(...list.toData(operators), { pv_nr_records: size, pv_nr_page: page });
      params.push(...numbers.map(({ prop }) => ({ parr_cols_tot: prop })));
    }
    return this.#http
      .read(address, params, HEAVY_READ)
      .pipe(map((reply) => this.#toRows(reply, procedureRows(reply.message))));
  }

  /** The spreadsheet of the rows that match `list`. Completes without a value if it failed. */
  doExport(list: DatatableFilterColumnList): Observable<File> {
    const { url, data, exportName } = this.#source;
    const { client, instSigla } = this.#config.getConfig();
    const institution = this.#isNodeServer() ? client : instSigla;
    const endPoint = this.#endPoints().inner + url.replace(/\?.*/, encodeURIComponent);
    const operators = this.getOperators();
    const body = this.isNode() ? list.toXlsxDataNode(operators) : list.toXlsxData(operators);
    const query = `?pv_inst_sigla=${institution}&pv_end_point=${endPoint}`;
    return defer(() =>
      this.#spreadsheets.post(query, this.addExtraData(body, data), exportName),
    ).pipe(filter((file) => !!file));
  }

  getPreferences(gridName: string): Observable<DatatablePreferences> {
    if (!this.hasPreferences()) return of(new DatatablePreferences());
    const request = this.#isNodeServer()
      ? this.#http.read(`${PREFERENCES}/${encodeURIComponent(gridName)}`)
      : this.#http.read(`${PROCEDURES}.get_usr_prefs_grid`, {
          pv_grid_id: gridName,
          pv_columns: 'Y',
        });
    return request.pipe(map(toPreferences));
  }

  /** Emits the preferences as the server has stored them, or the defaults if saving failed. */
  setPreferences(preferences: DatatablePreferences): Observable<DatatablePreferences> {
    if (!this.hasPreferences()) return of(new DatatablePreferences());
    const form = preferences.toFormData();
    form.append('pv_columns', 'Y');
    const request = this.#isNodeServer()
      ? this.#http[preferences.id ? 'put' : 'post'](PREFERENCES, preferences.toJsonData(), WRITE)
      : this.#http.post(`${PROCEDURES}.save_grid_prefs`, form, WRITE);
    return request.pipe(map(toPreferences));
  }

  /** Emits the saved filter sets, or those already `known` if the request fails. */
  getPersonalFilters(
    gridName: string,
    known: DatatablePersonalFilterList = [],
  ): Observable<DatatablePersonalFilterList> {
    if (!this.hasPreferences()) return of([]);
    const request = this.#isNodeServer()
      ? this.#http.read(`${SETS}/${encodeURIComponent(gridName)}`)
      : this.#http.read(`${PROCEDURES}.get_usr_prefs_grid_ftemp`, { pv_grid_id: gridName });
    return request.pipe(map((reply) => (reply.status > 0 ? toSets(reply) : known)));
  }

  /** Emits all filter sets of the grid, or completes without a value if saving failed. */
  setPersonalFilter(
    set: DatatablePersonalFilter,
    gridName: string,
  ): Observable<DatatablePersonalFilterList> {
    if (!this.hasPreferences()) return of([]);
    const form = set.toFormData();
    form.append('pv_grid_id', gridName);
    const body = { ...set.toJsonData(), pv_grid_id: gridName };
    return this.#setsAfter(
      this.#isNodeServer()
        ? this.#http[set.id ? 'put' : 'post'](SETS, body, WRITE)
        : this.#http.post(`${PROCEDURES}.set_usr_prefs_grid_ftemp`, form, WRITE),
    );
  }

  /** Emits the remaining filter sets, or completes without a value if removing failed. */
  delPersonalFilter(id: string, gridName: string): Observable<DatatablePersonalFilterList> {
    if (!this.hasPreferences()) return of([]);
    const params = { pv_id: id, pv_grid_id: gridName };
    return this.#setsAfter(
      this.#isNodeServer()
        ? this.#http.delete(SETS, { pv_id: id }, WRITE)
        : this.#http.get(`${PROCEDURES}.del_usr_prefs_grid_ftemp`, params, WRITE),
    );
  }

  #setsAfter(write: Observable<ApiResponse>): Observable<DatatablePersonalFilterList> {
    return write.pipe(
      mergeMap(async (reply) => {
        const result = await readSave(reply, 'envelope');
        if (result.unconfirmed) this.#tell(result);
        return result.status > 0 ? toSets(reply) : undefined;
      }),
      filter((sets) => !!sets),
    );
  }

  #toRows(reply: ApiResponse, taken: unknown): RowList {
    const items = [taken].flat().filter((item: unknown) => item !== '' && item !== undefined);
    const records = items.filter(isRecord);
    const rows = records.filter((row) => Object.keys(row).length);
    // A reply without envelope may be a gateway's error record. In real rows, at least one key is
    // the `prop` of a column.
    const isReadable = reply.withoutEnvelope
      ? rows.some((row) => this.#columns.some(({ prop }) => prop in row))
      : records.length > 0;
    const isGarbled = reply.status > 0 && items.length > 0 && !isReadable;
    if (isGarbled) tellUnreadable(reply);
    if (reply.status < 0 || isGarbled) return Object.assign([], { failed: true as const });
    return reply.status > 0 ? rows : [];
  }

  /** The server's address for this client (`outer`) and for the spreadsheet service (`inner`). */
  #endPoints() {
    const { server = '', api, internalServer, internalApi } = this.#config.getConfig();
    if (this.#override !== 'node') return { outer: server, inner: internalServer || server };
    return { outer: api || server, inner: internalApi || api || server };
  }

  #isNodeServer(): boolean {
    return this.#config.getConfigValue('services') === 'node';
  }

  // Public API: organisations' own screens use these.

  setOperatorsDisplay(displays: Pick<DatatableOperator, 'name' | 'display'>[]): void {
    const given = Object.fromEntries(displays.map(({ name, display }) => [name, display]));
    this.#displays.update((before) => ({ ...before, ...given }));
  }

  getOverrideServices(): string | undefined {
    return this.#override;
  }
}

/** Procedures send their rows as `[{ records: rows }]`, as `[rows]`, or as `rows` itself. */
function procedureRows(message: unknown[]): unknown {
  const [first] = message;
  const taken = isRecord(first) && Object.keys(first)[0] === 'records' ? first['records'] : message;
  return Array.isArray(taken) && Array.isArray(taken[0]) ? taken[0] : taken;
}

function toPreferences(reply: ApiResponse): DatatablePreferences {
  const preferences = new DatatablePreferences(reply.status > 0 ? reply.message[0] : undefined);
  const isGarbled = !!reply.withoutEnvelope && !preferences.id;
  if (isGarbled) tellUnreadable(reply);
  preferences.failed = reply.status < 0 || isGarbled;
  return preferences;
}

function toSets(reply: ApiResponse): DatatablePersonalFilterList {
  const records = fieldOf(reply.message[0], 'TEMPLATES');
  // Without this check, a gateway's error record would look like a user without filter sets.
  if (reply.withoutEnvelope && records === undefined) tellUnreadable(reply);
  return toPersonalFilterList(records);
}
