import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { keptList } from '@framework/lookups/kept-list';
import { RecordList } from '../bases/record-list';
import { describedBy } from '@framework/records/record-fields';
import { asText } from '@framework/values/texts';
import { readRows } from '@core/http/read-reply';
import { readSave, toSaveResult, type SaveResult } from '@core/http/save-result';
import { HouseholdMember, type HouseholdMemberList } from './household-member';

const PENDING = 'PAY_CAD_IDENT_JSON.get_prt_agregados_json';

@Injectable()
export class HouseholdService {
  readonly #http = inject(HttpApiService);

  readonly getNiveisEscolares = keptList(async () => {
    const request = this.#http.read('PAY_CAD_PARAM_JSON.get_niveis_escolaridade_json');
    return (await readRows(request, 'NIVEIS_ESCOL')).map(describedBy('CD_ESCOLAR', 'DS_REDZ'));
  });

  readonly getTiposSegurado = keptList(async () => {
    const request = this.#http.read('PAY_CAD_PARAM_JSON.get_tipo_segurados_json');
    const rows = await readRows(request, 'TIPOS_SEGURADOS', { refusal: 'empty' });
    return rows.map(describedBy('TP_SEGURADO', 'DS_COMP'));
  });

  getAgregados(nre: string | number) {
    return this.#read('PAY_CAD_IDENT_JSON.get_agregados_JSON', { pv_cad_nre: nre }, 'AGREGADOS');
  }

  async getAgregadoByCdAgregado(nre: string | number, code: string | number) {
    const { lista } = await this.getAgregados(nre);
    return lista.find((member) => asText(member.cdAgregado) === String(code));
  }

  getAgregadosPrt(nre: string | number) {
    return this.#read(PENDING, { pv_cad_nre: nre }, 'PRT_AGREGADOS');
  }

  getAgregadosPrtByKey(id: string | number) {
    return this.#read(PENDING, { pv_id: id }, 'PRT_AGREGADOS');
  }

  /** Gives the whole reply, since its envelope has the pending record's `id`. */
  update(member: HouseholdMember): Promise<ApiResponse> {
    const path = 'PAY_CAD_IDENT_JSON.set_prt_agregados_JSON';
    return firstValueFrom(this.#http.post(path, member.toData(), { write: true }));
  }

  /** Asks for the member's removal. Unless that succeeds, rejects with the `SaveResult`. */
  async del(member: HouseholdMember): Promise<SaveResult> {
    const path = 'PAY_CAD_IDENT_JSON.del_prt_agregado_json';
    const reply = await firstValueFrom(this.#http.get(path, member.toDelete(), { write: true }));
    // If the result has no status of its own, that of the envelope counts.
    const own = await readSave(reply, 'result');
    const result = own.unconfirmed
      ? { ...toSaveResult(reply), ...(own.text && { text: own.text }) }
      : own;
    if (result.status > 0) return result;
    // eslint-disable-next-line @typescript-eslint/only-throw-error -- the removal dialog reads the refusal's status and text
    throw result;
  }

  async #read(path: string, params: object, key: string): Promise<HouseholdMemberList> {
    const rows = await readRows(this.#http.read(path, params), key, { refusal: 'empty' });
    return new RecordList(rows.map((row) => new HouseholdMember(row)));
  }
}
