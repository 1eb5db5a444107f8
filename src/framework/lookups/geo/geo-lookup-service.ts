import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { readRows } from '@core/http/read-reply';
import { filterByText } from '@framework/values/texts';
import { keptList } from '../kept-list';
import type { Country, District, Municipality, Parish, PostalCode } from './places';

/**
 * The lists for address fields, such as countries. Keeps the last list of each kind. If a request
 * fails, its method rejects, so that no field takes that for an empty list. All members can be
 * passed on as plain functions.
 */
@Injectable({ providedIn: 'root' })
export class GeoLookupService {
  readonly #http = inject(HttpApiService);

  readonly getPaises = keptList(() =>
    this.#read<Country>('sc_json.get_sc_countries_json', 'PAISES'),
  );

  readonly getDistritos = keptList(() =>
    this.#read<District>('erp_tesq_json.get_distritos_json', 'DISTRITOS'),
  );

  readonly getConcelhos = keptList(
    (district: string) =>
      this.#read<Municipality>('erp_tesq_json.get_concelhos_json', 'CONCELHOS', {
        pv_cd_distr: district,
      }),
    ([first], district) => first.CD_DISTR === district,
  );

  readonly getFreguesias = keptList(
    (district: string, municipality: string) =>
      this.#read<Parish>('erp_tesq_json.get_freguesias_json', 'FREGUESIAS', {
        pv_cd_distr: district,
        pv_cd_conc: municipality,
      }),
    ([first], district, municipality) =>
      first.CD_DISTR === district && first.CD_CONC === municipality,
  );

  /**
   * Searches for postal codes that contain `text`. The caller must filter the result: if the last
   * list has a match, the whole list is returned again, without a request.
   */
  readonly getCodigosPostais = keptList(
    (text: string, count: number) =>
      this.#read<PostalCode>('sc_json.get_sc_postal_codes_json', 'CODIGOS_POSTAIS', {
        pv_code: text,
        pv_nr_records: count,
      }),
    (codes, text, _count) => codes.some((code) => code.CD_POSTAL?.includes(text)),
  );

  readonly displayCodigosPostaisFn = displayOf<PostalCode>('CD_POSTAL', 'LOCALIDADE');
  readonly filterPaises = filterBy<Country>('NAME');
  readonly filterCodigosPostais = filterBy<PostalCode>('CD_POSTAL');

  #read<T>(procedure: string, key: string, params?: object): Promise<T[]> {
    return readRows<T>(this.#http.read(procedure, params), key);
  }

  // Public API: organisations' own screens use these.

  readonly displayPaisFn = displayOf<Country>('NAME');
  readonly displayDistritoFn = displayOf<District>('DS_DISTR');
  readonly displayConcelhoFn = displayOf<Municipality>('DS_CONC');
  readonly displayFreguesiaFn = displayOf<Parish>('DS_COMP');
  readonly filterDistritos = filterBy<District>('DS_DISTR');
  readonly filterConcelhos = filterBy<Municipality>('DS_CONC');
  readonly filterFreguesias = filterBy<Parish>('DS_COMP');
}

function displayOf<T>(...fields: (keyof T)[]) {
  return (place?: Partial<T> | null): string =>
    fields.flatMap((field) => place?.[field] || []).join(' ');
}

function filterBy<T>(field: keyof T) {
  return (list: readonly T[], search?: Partial<T> | string | null): T[] =>
    filterByText(list, typeof search === 'string' ? search : search?.[field], (it) => it[field]);
}
