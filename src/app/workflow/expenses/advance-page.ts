import { Component, inject } from '@angular/core';
import { ExpensesService } from '@app/expenses/expenses-service';
import type { ServerRow } from '@core/http/read-reply';
import { RecordCards } from '@framework/records/record-cards';
import { operationOf } from '@framework/screens/bases/call-service';
import { DetailState } from '../approval/detail-state';
import { PendingOnlyPage } from '../approval/pending-only-page';
import { AdvancedCard } from '../cards/expense-cards';

@Component({
  selector: 'detalhe-adiantamentos',
  imports: [AdvancedCard, DetailState, RecordCards],
  template: `
    @if (loaded()) {
      <record-cards [empty]="false">
        @for (advance of contentPrt(); track $index) {
          <advancedCard [card]="advance" [viewConfig]="viewConfig()" />
        }
      </record-cards>
    } @else {
      <detail-state [page]="this" />
    }
  `,
})
export class AdvanceApprovalDetail extends PendingOnlyPage<ServerRow[]> {
  override service = inject(ExpensesService);
  override prtFunc = operationOf(this.service, 'getAdiantamentosByKey');

  constructor() {
    super();
    this.viewName.set('FenwafluxosDeTrabalho_Advancement');
  }
}
