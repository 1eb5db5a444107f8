import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { ReadFailure } from '@core/http/read-failure';

export const EXAMPLE_VIEW = 'Amostras_exemplo';
export const CARD_FIELDS = ['nome', 'cargo', 'email', 'extensao', 'fax', 'escalao'] as const;

export type BusinessCard = Record<'id' | 'cadNre' | 'nota' | (typeof CARD_FIELDS)[number], string>;

@Injectable({ providedIn: 'root' })
export class BusinessCardService {
  readonly #http = inject(HttpApiService);

  async get(employee: string): Promise<BusinessCard> {
    const reply = await firstValueFrom(
      this.#http.get<BusinessCard>('amostras_json.get_cartao_json', { pv_cad_nre: employee }),
    );
    if (reply.status <= 0) throw new ReadFailure('The card was not read', reply);
    return reply.message[0];
  }

  update(card: BusinessCard) {
    return this.#http.post('amostras_json.set_cartao_json', card);
  }

  setNote(note: Pick<BusinessCard, 'cadNre' | 'nota'>) {
    return this.#http.post('amostras_json.set_cartao_json', note);
  }
}
