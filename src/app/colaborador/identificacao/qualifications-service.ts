import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { describedBy, type Described } from '@framework/records/record-fields';
import { readRows } from '@core/http/read-reply';

@Injectable()
export class QualificationsService {
  readonly #http = inject(HttpApiService);

  async getHabilitacoes(): Promise<Described[]> {
    const request = this.#http.read('PAY_CAD_PARAM_JSON.get_habs_liters_json');
    return (await readRows(request, 'HABS_LITERS')).map(describedBy('CD_HAB_LIT', 'DS_COMP'));
  }
}
