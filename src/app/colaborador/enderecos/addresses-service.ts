import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { readRecord } from '@core/http/read-reply';
import { readSave } from '@core/http/save-result';
import { AddressesRecord } from './addresses-record';

const PENDING = 'PAY_CAD_IDENT_JSON.get_prt_enderecos_json';

@Injectable()
export class AddressesService {
  readonly #http = inject(HttpApiService);

  getEndereco(nre: string | number) {
    return this.#read('pay_cad_ident_json.get_enderecos_json', { pv_cad_nre: nre }, 'ENDERECOS');
  }

  /** The pending record. If there is none, its `cadNre` is empty. */
  getEnderecoPrt(nre: string | number) {
    return this.#read(PENDING, { pv_cad_nre: nre }, 'PRT_ENDERECOS');
  }

  getEnderecoPrtByKey(id: string | number) {
    return this.#read(PENDING, { pv_id: id }, 'PRT_ENDERECOS');
  }

  update(record: AddressesRecord) {
    const request = this.#http.post('pay_cad_ident_json.set_prt_enderecos_json', record.toData(), {
      write: true,
    });
    return readSave(request, 'result');
  }

  async #read(path: string, params: object, key: string): Promise<AddressesRecord> {
    return new AddressesRecord(await readRecord(this.#http.read(path, params), key));
  }
}
