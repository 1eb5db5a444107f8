import type { HttpApiService } from '@core/http/http-api-service';
import { readRecord } from '@core/http/read-reply';
import { GeneralInfoRecord } from './general-info-record';
import { ProfessionalInfo } from './professional-info';

// Reads that several services of this area share.

const MAY_BE_ABSENT = { refusal: 'empty', missing: 'empty' } as const;

export async function readGeneralInfo(http: HttpApiService, nre: string | number) {
  const request = http.read('pay_cad_infger_json.get_info_geral_emp_json', { pv_cad_nre: nre });
  return new GeneralInfoRecord(await readRecord(request, 'INFO_GERAL', MAY_BE_ABSENT));
}

/**
 * Each service passes its own spelling of `procedure`: they differ in upper and lower case, and a
 * server may be case-sensitive.
 */
export async function readProfessionalInfo(
  http: HttpApiService,
  procedure: string,
  nre: string | number,
) {
  const request = http.read(procedure, { pv_cad_nre: nre });
  return new ProfessionalInfo(await readRecord(request, 'INFO_PROFS', MAY_BE_ABSENT));
}
