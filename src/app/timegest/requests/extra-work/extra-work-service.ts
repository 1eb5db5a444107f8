import { inject, Injectable } from '@angular/core';
import { defer, Subject, type Observable } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { multipart } from '@core/http/multipart';
import { firstRowsIn, readRows, readValue, readWholeList, replyTo } from '@core/http/read-reply';
import { signalPerPerson } from '@core/user-session';
import type { DomainValueList } from '@framework/lookups/domains/domain-value';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';
import { asText } from '@framework/values/texts';
import type { MarkingRecord } from '../../markings/clock-marking';
import { RequestCalls } from '../frame/request-calls';
import type {
  AllocationAccount,
  ExtraWorkReasonRecord,
  ExtraWorkRequest,
} from './extra-work-request';

/** Days as "YYYYMMDD", hours as "HH:mm". */
export type TypeCheck = Partial<Record<'cadNre' | 'dtIni' | 'hrIni' | 'dtFim' | 'hrFim', string>>;

export interface TypeCheckItem {
  /** "C" for work with call-out pay. */
  extraworkType?: string;
}

@Injectable()
export class ExtraWorkService {
  readonly #calls = inject(RequestCalls);
  readonly #http = inject(HttpApiService);
  readonly #config = inject(ConfigService);
  readonly #domains = inject(DomainsParamsService);
  readonly #startDay = signalPerPerson<unknown>(() => undefined);
  readonly #startDays = new Subject<unknown>();

  getTipoTrabalhoSuplementar(): Promise<DomainValueList> {
    return this.#domains.getDomainValues('PAY_TG_OT_XW_TIPO');
  }

  getReasons(type: string): Promise<ExtraWorkReasonRecord[]> {
    const params = { pv_version: '2', pv_tipo: type };
    return readWholeList(this.#calls.read('PAY_TG_OT_PARAM_JSON.get_motivos_json', params));
  }

  getAllocationAccounts(search = '', id = ''): Promise<AllocationAccount[]> {
    const reply = this.#calls.read('PAY_TG_OT_JSON.GET_CONTAS_INPUT', {
      pv_cad_nre: this.#calls.employee(),
      pv_id: id,
      pv_search: search,
      pv_nr_records: 50,
    });
    return readRows(reply, 'ContasInput');
  }

  async getPremioChamada(): Promise<string> {
    const params = { pv_cad_nre: this.#calls.employee() };
    const reply = this.#calls.read('pay_tg_ot_param_json.get_prem_chamada', params);
    return asText(await readValue(reply, 'PremChamada'));
  }

  getMarcacoesDia(date: unknown): Promise<MarkingRecord[]> {
    return this.#calls.markingsOn(date);
  }

  getTipoTrabalhoSup(check: TypeCheck): Observable<TypeCheckItem[]> {
    const { cadNre = '', dtIni = '', hrIni = '', dtFim = '', hrFim = '' } = check;
    return defer(async () => {
      const params = { cadNre, dtIni, hrIni, dtFim, hrFim };
      const reply = await this.#calls.read(this.#path('getType'), params);
      firstRowsIn(reply);
      // `firstRowsIn` only checks the reply. Its rows would lack `{}`, which the server may send
      // for work without a type.
      return [(reply.message[0] || []) as TypeCheckItem | TypeCheckItem[]].flat();
    });
  }

  marcacaoTrabalhoSuplementar(request: ExtraWorkRequest): Promise<ApiResponse> {
    const body = request.toData(this.#calls.employee());
    body.append('pv_version', '2');
    return this.#calls.post('PAY_TG_OT_JSON.set_extrawork_json', body);
  }

  setChangePremioWfm(id: string | number, premium: 'S' | 'N'): Promise<ApiResponse> {
    const body = multipart({ pv_id: id, pv_premio_chamada: premium });
    return this.#calls.post('pay_tg_ot_json.change_premio_chamada', body);
  }

  changeFundamentacaoWF(justification: { toJsonData(): object }): Promise<ApiResponse> {
    const body = justification.toJsonData();
    return replyTo(this.#http.put(this.#path('changeFundaWF'), body, { write: true }));
  }

  #path(operation: string): string {
    const api = this.#config.getConfigValue('api') ?? '';
    return `${api}gestaoTempo/{client}/{source}/{lang}/extraWork/${operation}`;
  }

  // Public API: organisations' own screens use these.

  setDtIni(day: unknown): void {
    this.#startDay.set(day);
    this.#startDays.next(day);
  }

  getDtIni(): unknown {
    return this.#startDay();
  }

  changeDtIni(): Observable<unknown> {
    return this.#startDays.asObservable();
  }
}
