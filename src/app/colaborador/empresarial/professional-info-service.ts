import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { readProfessionalInfo } from './company-reads';

@Injectable()
export class ProfessionalInfoService {
  readonly #http = inject(HttpApiService);

  geInfoProf(nre: string | number) {
    return readProfessionalInfo(this.#http, 'PAY_CAD_INFPROF_JSON.get_info_profs_json', nre);
  }
}
