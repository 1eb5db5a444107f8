import { inject, Injectable } from '@angular/core';
import { defaultIfEmpty, map, of, tap, type Observable } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { HttpApiService } from '@core/http/http-api-service';
import { asRows } from '@core/http/read-reply';
import { keptPerPerson } from '@core/user-session';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import type { ExpenseKind, NamedRow } from '../expense-rows';
import { lookUpRows } from '../look-up-rows';

interface FavoriteContext extends NamedRow {
  tp_expense: ExpenseKind;
  items?: unknown;
}

/** An expense type that the employee often uses, and its context, which is a group of types. */
export interface ExpenseFavorite {
  id: string;
  contexto: FavoriteContext;
  tipo: NamedRow;
  selected: boolean;
}

export const favoriteId = (contextId: string, itemId: string) => `${contextId}_${itemId}`;

/** Also provided in root, so that an organisation's own screens outside this area can use it. */
@Injectable({ providedIn: 'root' })
export class ExpenseFavoritesService {
  readonly #http = inject(HttpApiService);
  readonly #config = inject(ConfigService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #lists = keptPerPerson(() => new Map<string, FavoriteContext[]>());

  /**
   * The favourites as one list, with none selected. After a failure it's empty, and the next call
   * reads again.
   */
  getFavoritos(paymentType: string, headerId = ''): Observable<ExpenseFavorite[]> {
    const params = {
      pv_cad_nre: this.#colleagues.getSelectedOrOwn(),
      pv_payment_type: paymentType,
      pv_version: '2',
      pv_header_id: headerId,
    };
    const lists = this.#lists();
    const key = JSON.stringify([this.#config.getLanguage(), params]);
    const kept = lists.get(key);
    if (kept) return of(flatten(kept));
    const request = this.#http.read('pay_exp_json.get_user_contexts', params);
    return lookUpRows<FavoriteContext>(request, 'favorites').pipe(
      tap((contexts) => lists.set(key, contexts)),
      map(flatten),
      defaultIfEmpty([]),
    );
  }
}

function flatten(contexts: FavoriteContext[]): ExpenseFavorite[] {
  return contexts.flatMap((contexto) =>
    (asRows<NamedRow>(contexto.items) ?? []).map((tipo) => ({
      id: favoriteId(contexto.id, tipo.id),
      contexto,
      tipo,
      selected: false,
    })),
  );
}
