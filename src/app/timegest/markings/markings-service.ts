import { inject, Injectable } from '@angular/core';
import { defer, map, type Observable } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { HttpApiService } from '@core/http/http-api-service';
import { rowsIn } from '@core/http/read-reply';
import { keptList } from '@framework/lookups/kept-list';
import type { ViewConfig } from '@framework/view-config/view-config';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import type { MarkingRecord, MarksList } from './clock-marking';

/**
 * Markings and their texts, for screens outside the time area. A refusal gives an empty list; any
 * other failure ends the stream with a `ReadFailure`.
 */
@Injectable({ providedIn: 'root' })
export class MarkingsService {
  readonly #http = inject(HttpApiService);
  readonly #auth = inject(AuthService);
  readonly #views = inject(KelNgViewConfigService);

  readonly #keptView = keptList(async () => {
    const names = ['pv_cad_nre'];
    const view = await this.#views.loadInterface('FenwaMarkingsModels', names, [this.#user()]);
    return view ? [view] : [];
  });

  /** Kept until the language, the server or the user changes. */
  getViewConfig(): Observable<ViewConfig | undefined> {
    return defer(this.#keptView).pipe(map(([view]) => view));
  }

  getMarksList(from: string, to: string, employee?: string | number): Observable<MarksList> {
    const params = { pv_cad_nre: employee || this.#user(), pv_dt_ini: from, pv_dt_fim: to };
    return this.#read('MarksList', params);
  }

  #read<T>(key: string, params: object): Observable<T[]> {
    return this.#http
      .read('pay_tg_ass_mar_json.get_marks', params)
      .pipe(map((reply) => rowsIn<T>(reply, key, { refusal: 'empty' })));
  }

  #user() {
    return this.#auth.getAuthUser().userCode;
  }

  // Public API: organisations' own screens use these.

  getMarks(date: string): Observable<MarkingRecord[]> {
    return this.#read('Marks', { pv_cad_nre: this.#user(), pv_date: date });
  }
}
