import { inject, Injectable } from '@angular/core';
import type { ApiResponse } from '@core/http/api-response';
import { RequestCalls } from '../frame/request-calls';
import type { MarkingRequest, MarkingRequestItem } from './marking-request';

@Injectable()
export class MarkingsWfService {
  readonly #calls = inject(RequestCalls);

  setMarcacoesWf(request: MarkingRequest): Promise<ApiResponse> {
    const body = request.toData(this.#calls.employee());
    return this.#calls.post('pay_tg_ass_mar_json.set_marcacoes_wfm', body);
  }

  /** Does nothing, since the server has no procedure for a single row. */
  async setMarcacaoWf(_row: MarkingRequestItem): Promise<void> {}
}
