import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { keptList } from '@framework/lookups/kept-list';
import { asText } from '@framework/values/texts';
import { readRows } from '@core/http/read-reply';
import { readSave } from '@core/http/save-result';
import { RecordList } from '../bases/record-list';
import { SchoolRecord, type SchoolEstablishment, type SchoolRecordList } from './school-record';

const CURRENT = 'pay_cad_ident_json.get_estab_ensino_json';
const PENDING = 'PAY_CAD_IDENT_JSON.GET_PRT_ESTAB_ENSINO_JSON';

@Injectable()
export class SchoolsService {
  readonly #http = inject(HttpApiService);

  readonly getEstabelecimentos = keptList<SchoolEstablishment>(async () => {
    const request = this.#http.read('pay_cad_param_json.get_estab_ensino_json');
    const rows = await readRows(request, 'ESTAB_ENSINO_PARAM', { refusal: 'empty' });
    return rows.map((row) => ({ id: asText(row['ID']), desc: asText(row['DS_REDUZ']) }));
  });

  getEstabelecimentosEnsino(nre: string | number) {
    return this.#read(CURRENT, { pv_cad_nre: nre }, 'ESTAB_ENSINO');
  }

  getEstabelecimentosEnsinoPrt(nre: string | number) {
    return this.#read(PENDING, { pv_cad_nre: nre }, 'PRT_ESTAB_ENSINO');
  }

  getEstabelecimentosEnsinoPrtByKey(id: string | number) {
    return this.#read(PENDING, { pv_id: id }, 'PRT_ESTAB_ENSINO');
  }

  update(record: SchoolRecord) {
    const path = 'pay_cad_ident_json.set_prt_cad_estab_ens_col_json';
    return readSave(this.#http.get(path, record.toData(), { write: true }), 'result');
  }

  /** Resolves even if the server refuses: the school is removed only if `status` is above 0. */
  del(record: SchoolRecord) {
    const path = 'PAY_CAD_PARAM_MAIN.DEL_ESTAB_ENSINO';
    return readSave(this.#http.delete(path, record.toData(), { write: true }), 'result');
  }

  async #read(path: string, params: object, key: string): Promise<SchoolRecordList> {
    const rows = await readRows(this.#http.read(path, params), key, { refusal: 'empty' });
    return new RecordList(rows.map((row) => new SchoolRecord(row)));
  }
}
