import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { readRecord } from '@core/http/read-reply';
import { readSave } from '@core/http/save-result';
import { FiscalStatusRecord, PayrollRecord } from './payroll-record';

@Injectable()
export class PayrollRecordService {
  readonly #http = inject(HttpApiService);

  async getCadastroVencimento(nre: string | number) {
    return new PayrollRecord(await this.#current(nre));
  }

  /** The pending record. If there is none, its `cadNre` is empty. */
  async getPrtCadastroVencimento(nre: string | number) {
    return new PayrollRecord(await this.#pending({ pv_cad_nre: nre }));
  }

  async getPrtCadastroVencimentoByKey(id: string | number) {
    return new PayrollRecord(await this.#pending({ pv_id: id }));
  }

  update(record: PayrollRecord) {
    const path = 'pay_cad_elemret_json.set_prt_cad_venc_json';
    return readSave(this.#http.post(path, record.toData(), { write: true }), 'result');
  }

  #current(nre: string | number) {
    const path = 'PAY_CAD_ELEMRET_JSON.get_cadastro_vencimentos_json';
    return readRecord(this.#http.read(path, { pv_cad_nre: nre }), 'CADASTRO_VENCIMENTOS');
  }

  #pending(params: object) {
    const path = 'PAY_CAD_ELEMRET_JSON.get_prt_vencimentos_json';
    return readRecord(this.#http.read(path, params), 'PRT_VENCIMENTOS');
  }

  // Public API: organisations' own screens use these.

  async getEstatuto(nre: string | number) {
    return new FiscalStatusRecord(await this.#current(nre));
  }

  async getPrtEstatuto(nre: string | number) {
    return new FiscalStatusRecord(await this.#pending({ pv_cad_nre: nre }));
  }
}
