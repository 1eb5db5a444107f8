import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { isRecord } from '@core/is-record';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { lookUpRows } from '../look-up-rows';
import type { Company } from './travel-part-rows';

@Injectable()
export class CompanyLookupService {
  readonly #http = inject(HttpApiService);

  /**
   * Finds a stored company by its id, or companies by a typed text. After a failure it completes
   * without a list.
   */
  getEmpresas(value?: unknown): Observable<Company[]> {
    const id = asText(fieldOf(value, 'ID'));
    const request = this.#http.read('erp_tesq_company_json.get_tesq_empresas_ac', {
      pv_sigla_e: id,
      pv_search: id ? '' : asText(isRecord(value) ? value['DESCRIPTION'] : value),
      pv_nr_records: 10,
    });
    return lookUpRows(request, 'EMPRESAS');
  }
}
