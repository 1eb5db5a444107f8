import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { readPayrollList } from '../read-payroll-list';
import { Remuneration, type RemunerationList } from './remuneration';

@Injectable()
export class RemunerationsService {
  readonly #http = inject(HttpApiService);

  getRemuneracoes(nre: string | number): Promise<RemunerationList> {
    const path = 'PAY_CAD_ELEMRET_JSON.get_remuneracoes_emp_json';
    const request = this.#http.read(path, { pv_cad_nre: nre, pv_status: 'A' });
    return readPayrollList(request, 'REMUNERACOES_EMPREGADO', Remuneration);
  }
}
