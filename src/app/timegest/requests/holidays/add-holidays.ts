import { Component, inject } from '@angular/core';
import { operationOf } from '@framework/screens/bases/call-service';
import { RequestForm } from '../frame/request-form';
import { ROW_PIECES } from '../frame/request-row';
import type { Period } from '../frame/request-rows';
import { HolidayRequest, type HolidayRow } from './holiday-requests';
import { HolidaysService } from './holidays-service';

@Component({
  selector: 'add-holidays',
  imports: [ROW_PIECES],
  template: `
    <ng-template #row let-index="index">
      <request-row [recordScreen]="this" [fieldRow]="rows()[index]" [index]="index">
        <div class="kel-pair">
          <request-field key="dataInicio" type="date" />
          <request-field key="dataFim" type="date" notBefore="dataInicio" />
        </div>
      </request-row>
    </ng-template>
  `,
})
export class AddHolidays extends RequestForm<HolidayRow, HolidayRequest> {
  override service = inject(HolidaysService);
  override updateFunc = operationOf(this.service, 'marcacaoFerias');
  protected readonly listKey = 'dias';

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_addFerias');
  }

  protected rowFor({ dataInicio, dataFim }: Period): HolidayRow {
    return { dataInicio, dataFim };
  }

  protected requestOf(rows: HolidayRow[]): HolidayRequest {
    return new HolidayRequest(rows);
  }
}
