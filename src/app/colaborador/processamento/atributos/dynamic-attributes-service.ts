import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { readPayrollList } from '../read-payroll-list';
import { DynamicAttribute, type DynamicAttributeList } from './dynamic-attribute';

/** Provided in root too, for organisations' own screens outside this area. */
@Injectable({ providedIn: 'root' })
export class DynamicAttributesService {
  readonly #http = inject(HttpApiService);

  getAtrDinamicos(nre: string | number): Promise<DynamicAttributeList> {
    const path = 'pay_cad_param_json.get_visible_atrib_dinam';
    const request = this.#http.read(path, { pv_cad_nre: nre });
    return readPayrollList(request, 'ATR_DINAMICOS', DynamicAttribute);
  }
}
