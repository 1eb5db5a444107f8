import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { asRows, failRead, firstIn, replyTo, type ServerRow } from '@core/http/read-reply';

export interface DocumentsByYear {
  data: ServerRow;
  /** The server's address, to which the documents' links are relative. */
  server: string;
}

@Injectable()
export class PayslipsService {
  readonly #http = inject(HttpApiService);

  getRecibos(nre: string | number) {
    return this.#read('pay_pro_consult_json.get_receipts_list', {
      pv_cad_nre: nre,
      pv_version: '2',
    });
  }

  getDeclaracoes(nre: string | number) {
    return this.#read('pay_pro_consult_json.get_declaracoes_irs_json', { pv_cad_nre: nre });
  }

  async #read(path: string, params: object): Promise<DocumentsByYear> {
    const reply = await replyTo(this.#http.read(path, params));
    const data = firstIn(reply, { refusal: 'empty' });
    if (!Object.values(data).every((items) => asRows(items))) failRead(reply, 'years');
    return { data, server: this.#http.getHttpServer() };
  }
}
