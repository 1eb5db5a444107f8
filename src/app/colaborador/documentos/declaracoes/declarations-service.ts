import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { multipart } from '@core/http/multipart';
import { wholeListIn } from '@core/http/read-reply';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { Declaration, parameterText } from './declaration';

/**
 * The selected employee's declarations. Provided in root too, for organisations' own screens
 * outside this area.
 */
@Injectable({ providedIn: 'root' })
export class DeclarationsService {
  readonly #http = inject(HttpApiService);
  readonly #colleagues = inject(KelColaboradorService);

  get(): Observable<Declaration[]> {
    const params = {
      pv_cad_nre: this.#colleagues.getSelectedOrOwn(),
      pv_group_name: 'PAY_CAD_REPORTS_DECLARACOES',
    };
    return this.#http.read('pay_cad_json.get_reports_json', params).pipe(
      map((reply) => wholeListIn(reply, { refusal: 'empty' })),
      map((rows) => rows.map((row) => new Declaration(row))),
    );
  }

  /** Has the server produce the declaration. Emits `undefined` after a failure. */
  download(
    report: Declaration,
    values: Record<string, unknown>,
  ): Observable<{ link?: string } | undefined> {
    const body = multipart(
      ...Object.entries(values).map(([name, value]) => ({
        parr_name: name,
        parr_value: parameterText(value),
      })),
      { pv_cad_nre: this.#colleagues.getSelectedOrOwn(), pv_report_id: report.id },
    );
    return this.#http
      .post<{ link?: string }>('pay_cad_json.download_report', body, { heavy: true })
      .pipe(map(({ status, message }) => (status > 0 ? (message[0] ?? {}) : undefined)));
  }
}
