import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { multipart } from '@core/http/multipart';
import { readRecord } from '@core/http/read-reply';
import { readSave } from '@core/http/save-result';
import { BusinessCard } from './business-card';

@Injectable()
export class BusinessCardService {
  readonly #http = inject(HttpApiService);

  async getCartao(employee: string): Promise<BusinessCard> {
    const request = this.#http.read('amostras_json.get_cartao_json', { pv_cad_nre: employee });
    return new BusinessCard(await readRecord(request, 'CARTAO'));
  }

  /** For an `EditFormBase`, which takes a `SaveResult`. */
  update(card: BusinessCard) {
    const request = this.#http.post('amostras_json.set_cartao_json', card.toData(), {
      write: true,
    });
    return readSave(request, 'envelope');
  }

  /** For a `FormBase`, which takes the request itself. */
  setNote({ cadNre, nota }: Pick<BusinessCard, 'cadNre' | 'nota'>) {
    const data = multipart({ pv_cad_nre: cadNre, pv_nota: nota });
    return this.#http.post('amostras_json.set_cartao_nota_json', data, { write: true });
  }
}
