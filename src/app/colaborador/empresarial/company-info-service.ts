import { Injectable } from '@angular/core';
import { readRecordList } from '../bases/record-list';
import { Contract, CostCentre } from './company-records';
import { GeneralInfoService } from './general-info-service';
import { PlacementRecord } from './placement-record';

@Injectable()
export class CompanyInfoService extends GeneralInfoService {
  /** The current placements. */
  getInfoEmpresas(nre: string | number) {
    const params = { pv_cad_nre: nre, pv_status: 'A' };
    const request = this.http.read('pay_cad_infger_json.get_info_empresas_json', params);
    return readRecordList(request, 'INFO_EMPRESAS', PlacementRecord);
  }

  /** Current and former cost centres. */
  getInfoCustos(nre: string | number) {
    const params = { pv_cad_nre: nre, pv_status: 'ALL' };
    const request = this.http.read('pay_cad_infprof_json.get_info_custos_json', params);
    return readRecordList(request, 'INFO_CUSTOS', CostCentre);
  }

  getInfoContractos(nre: string | number) {
    const params = { pv_cad_nre: nre };
    const request = this.http.read('pay_cad_infger_json.get_user_inf_contratos_json', params);
    return readRecordList(request, 'INFO_CONTRACTOS', Contract);
  }
}
