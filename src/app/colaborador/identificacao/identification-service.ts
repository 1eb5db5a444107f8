import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { readRecord } from '@core/http/read-reply';
import { readSave } from '@core/http/save-result';
import { IdentificationRecord } from './identification-record';

const PENDING = 'PAY_CAD_IDENT_JSON.get_prt_cadastro_json';

@Injectable()
export class IdentificationService {
  readonly #http = inject(HttpApiService);

  getCadastro(nre: string | number) {
    return this.#read('PAY_CAD_IDENT_JSON.get_cadastro_JSON', { pv_cad_nre: nre }, 'CADASTRO');
  }

  /** The pending record. If there is none, its `cadNre` is empty. */
  getCadastroPrt(nre: string | number) {
    return this.#read(PENDING, { pv_cad_nre: nre }, 'PRT_CADASTRO');
  }

  getCadastroPrtByKey(id: string | number) {
    return this.#read(PENDING, { pv_id: id }, 'PRT_CADASTRO');
  }

  update(record: IdentificationRecord) {
    const request = this.#http.post('pay_cad_ident_json.set_prt_cadastros_json', record.toData(), {
      write: true,
    });
    return readSave(request, 'result');
  }

  async #read(path: string, params: object, key: string): Promise<IdentificationRecord> {
    const row = await readRecord(this.#http.read(path, params), key);
    return new IdentificationRecord(row, this.#http.getHttpServer());
  }
}
