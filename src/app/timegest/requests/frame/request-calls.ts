import { inject, Injectable } from '@angular/core';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { readRows, replyTo } from '@core/http/read-reply';
import { keptPerPerson } from '@core/user-session';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import type { MarkingRecord } from '../../markings/clock-marking';
import { compactDay } from '../../markings/server-day';

/** Sends the server calls of the request forms, and knows whom the open form is about. */
@Injectable({ providedIn: 'root' })
export class RequestCalls {
  readonly #http = inject(HttpApiService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #underWay = keptPerPerson(() => new Map<string, Promise<ApiResponse>>());

  employee(): string {
    return this.#colleagues.formSubject()?.employee ?? this.#colleagues.getSelectedOrOwn();
  }

  /** The rows of a form send the same request at the same moment: identical ones share a reply. */
  read(path: string, params: Record<string, string | number>): Promise<ApiResponse> {
    const underWay = this.#underWay();
    const request = `${path}?${this.#http.toUrlParams(params)}`;
    const reply =
      underWay.get(request) ??
      replyTo(this.#http.read(path, params)).finally(() => underWay.delete(request));
    underWay.set(request, reply);
    return reply;
  }

  post(path: string, body: FormData): Promise<ApiResponse> {
    return replyTo(this.#http.post(path, body, { write: true }));
  }

  markingsOn(day: unknown): Promise<MarkingRecord[]> {
    const params = { pv_cad_nre: this.employee(), pv_date: compactDay(day) };
    const reply = this.read('pay_Tg_ass_mar_json.get_marks', params);
    return readRows<MarkingRecord>(reply, 'Marks', { refusal: 'empty' });
  }
}
