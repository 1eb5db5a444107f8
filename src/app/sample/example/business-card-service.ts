import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { readFirst } from '@core/http/read-reply';

export const EXAMPLE_VIEW = 'Amostras_exemplo';
export const CARD_FIELDS = ['nome', 'cargo', 'email', 'extensao', 'fax', 'escalao'] as const;

export type BusinessCard = Record<'id' | 'cadNre' | 'nota' | (typeof CARD_FIELDS)[number], string>;

@Injectable({ providedIn: 'root' })
export class BusinessCardService {
  readonly #http = inject(HttpApiService);

  get(employee: string): Promise<BusinessCard> {
    return readFirst(this.#http.get('amostras_json.get_cartao_json', { pv_cad_nre: employee }));
  }

  update(card: BusinessCard) {
    return this.#http.post('amostras_json.set_cartao_json', card, { write: true });
  }

  setNote(note: Pick<BusinessCard, 'cadNre' | 'nota'>) {
    return this.#http.post('amostras_json.set_cartao_json', note, { write: true });
  }
}
