import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { ApiResponse } from '@core/http/api-response';
import { flattenMessage } from '@core/http/flatten-message';
import { HttpApiService } from '@core/http/http-api-service';
import { keptList } from '@framework/lookups/kept-list';
import { isRecord } from '@core/is-record';
import type { SaveResult } from '@framework/screens/bases/edit-form-base';
import { RecordList } from '../bases/record-list';
import { describedBy, textOf } from '@framework/records/record-fields';
import { readList, readRows } from '../record-reads';
import { HouseholdMember, type HouseholdMemberList } from './household-member';

const PENDING = 'PAY_CAD_IDENT_JSON.get_prt_agregados_json';

@Injectable()
export class HouseholdService {
  readonly #http = inject(HttpApiService);

  readonly getNiveisEscolares = keptList(async () => {
    const request = this.#http.get('PAY_CAD_PARAM_JSON.get_niveis_escolaridade_json');
    return (await readList(request, 'NIVEIS_ESCOL')).map(describedBy('CD_ESCOLAR', 'DS_REDZ'));
  });

  readonly getTiposSegurado = keptList(async () => {
    const request = this.#http.get('PAY_CAD_PARAM_JSON.get_tipo_segurados_json');
    return (await readRows(request, 'TIPOS_SEGURADOS')).map(describedBy('TP_SEGURADO', 'DS_COMP'));
  });

  getAgregados(nre: string | number) {
    return this.#read('PAY_CAD_IDENT_JSON.get_agregados_JSON', { pv_cad_nre: nre }, 'AGREGADOS');
  }

  async getAgregadoByCdAgregado(nre: string | number, code: string | number) {
    const { lista } = await this.getAgregados(nre);
    return lista.find((member) => textOf(member.cdAgregado) === String(code));
  }

  getAgregadosPrt(nre: string | number) {
    return this.#read(PENDING, { pv_cad_nre: nre }, 'PRT_AGREGADOS');
  }

  getAgregadosPrtByKey(id: string | number) {
    return this.#read(PENDING, { pv_id: id }, 'PRT_AGREGADOS');
  }

  /** The whole reply: this procedure puts the pending record's `id` in the envelope. */
  update(member: HouseholdMember): Promise<ApiResponse> {
    const path = 'PAY_CAD_IDENT_JSON.set_prt_agregados_JSON';
    return firstValueFrom(this.#http.post(path, member.toData()));
  }

  /** Asks for the member's removal. Rejects, with a `SaveResult` too, when that is not accepted. */
  async del(member: HouseholdMember): Promise<SaveResult> {
    const { status, message } = await firstValueFrom(
      this.#http.get('PAY_CAD_IDENT_JSON.del_prt_agregado_json', member.toDelete()),
    );
    const [first] = message;
    const result = { status, ...(isRecord(first) ? first : { text: flattenMessage(message) }) };
    if (status > 0 && result.status > 0) return result;
    throw result;
  }

  async #read(path: string, params: object, key: string): Promise<HouseholdMemberList> {
    const rows = await readRows(this.#http.get(path, params), key);
    return new RecordList(rows.map((row) => new HouseholdMember(row)));
  }
}
