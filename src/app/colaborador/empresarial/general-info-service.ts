import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { readRows, replyTo, rowsIn } from '@core/http/read-reply';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { readGeneralInfo } from './company-reads';
import type { FunctionalArea, PlacementRecord, SubEstablishment } from './placement-record';

/**
 * General data, placement changes and contract renewals. The approvals need only this part of
 * `CompanyInfoService`.
 */
@Injectable()
export class GeneralInfoService {
  protected readonly http = inject(HttpApiService);
  readonly #colleagues = inject(KelColaboradorService);

  getInfoGeral(nre: string | number) {
    return readGeneralInfo(this.http, nre);
  }

  /** A refusal is an error too: an empty list would mean that the chosen row no longer exists. */
  getSubEstabs(search: string): Observable<SubEstablishment[]> {
    const employee = this.#colleagues.getCurrentSelectedColaborador();
    return this.http
      .read('erp_tesq_company_json.get_tesq_sub_estabs_ac', {
        pv_cad_nre: employee,
        pv_search: search,
      })
      .pipe(map((reply) => rowsIn<SubEstablishment>(reply, 'SUB_ESTABELECIMENTOS')));
  }

  getAreasFuncionais(search: string): Observable<FunctionalArea[]> {
    return this.http
      .read('erp_tesq_company_json.get_areas_funcionais_json', { pv_search: search })
      .pipe(map((reply) => rowsIn<FunctionalArea>(reply, 'AREAS_FUNCIONAIS')));
  }

  /** The contracts of a contract renewal that waits for approval, as the server sends them. */
  getContratoDetalhe(id: string | number) {
    const request = this.http.read('pay_cad_infger_json.get_contratos_wfm', { pv_id: id });
    return readRows(request, 'CONTRATOS', { refusal: 'empty' });
  }

  /** The server applies the change at once: no approval follows. */
  updateInfoGeral(placement: PlacementRecord) {
    const path = 'pay_cad_infger_json.chg_sub_estab_cd_areaf';
    return replyTo(this.http.post(path, placement.toData(), { write: true }));
  }
}
