import { Component, inject } from '@angular/core';
import { GeneralInfoService } from '@app/colaborador/empresarial/general-info-service';
import type { ServerRow } from '@core/http/read-reply';
import { RecordCards } from '@framework/records/record-cards';
import { operationOf } from '@framework/screens/bases/call-service';
import { DetailState } from '../approval/detail-state';
import { PendingOnlyPage } from '../approval/pending-only-page';
import { RenovacaoContratoCard } from '../cards/renovacao-contrato-card';

@Component({
  selector: 'app-detalhe-renovacao-contrato',
  imports: [DetailState, RecordCards, RenovacaoContratoCard],
  template: `
    @if (loaded() && contentPrt(); as contracts) {
      <record-cards [empty]="false">
        <app-renovacao-contrato-card [card]="contracts[0]" [viewConfig]="viewConfig()" />
      </record-cards>
    } @else {
      <detail-state [page]="this" />
    }
  `,
})
export class ContractRenewalApprovalDetail extends PendingOnlyPage<ServerRow[]> {
  override service = inject(GeneralInfoService);
  override prtFunc = operationOf(this.service, 'getContratoDetalhe');

  constructor() {
    super();
    this.viewName.set('FenwafluxosDeTrabalhoContratos');
  }
}
