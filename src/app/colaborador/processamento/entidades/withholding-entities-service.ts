import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { readPayrollList } from '../read-payroll-list';
import { WithholdingEntity, type WithholdingEntityList } from './withholding-entity';

@Injectable()
export class WithholdingEntitiesService {
  readonly #http = inject(HttpApiService);

  getEntidadeRetencao(nre: string | number): Promise<WithholdingEntityList> {
    const path = 'PAY_CAD_ELEMRET_JSON.get_ents_desc_emp_json';
    const request = this.#http.read(path, { pv_cad_nre: nre });
    return readPayrollList(request, 'ENTIDADES_DESCONTO', WithholdingEntity);
  }
}
