import { Component, inject, viewChild, type TemplateRef } from '@angular/core';
import { ExpensesService } from '@app/expenses/expenses-service';
import { TravelCard } from '@app/expenses/travels/card/travel-card';
import { hasLegs, type TravelRecord } from '@app/expenses/travels/travel-rows';
import { noneUnless, TravelService } from '@app/expenses/travels/travel-service';
import { askedEarly } from '@core/asked-early';
import { nothingIfUnread } from '@core/http/read-reply';
import { KelNgUiDomainsService } from '@framework/fields/domains/domains-service';
import { operationOf } from '@framework/screens/bases/call-service';
import { DetailState } from '../approval/detail-state';
import { PendingOnlyPage } from '../approval/pending-only-page';
import { TravelReading } from './travel-reading';

@Component({
  selector: 'detalhe-viagens',
  imports: [DetailState, TravelCard, TravelReading],
  template: `
    @if (loaded()) {
      @for (one of contentPrt(); track $index) {
        <travel-card
          [travel]="one"
          [viewConfig]="viewConfig()"
          [workFlow]="true"
          [context]="this"
          [index]="$index"
        />
      }
    } @else {
      <detail-state [page]="this" />
    }

    <ng-template #travel let-data="data" let-viewConfig="viewConfig" let-dialog="dialog">
      @if (travelWithId(data.id); as consulted) {
        <travel-reading
          [travel]="consulted"
          [viewConfig]="viewConfig"
          (formChange)="dialog.onFormChanges($event)"
        />
      }
    </ng-template>
  `,
  styles: `
    travel-card {
      display: block;
      margin-top: var(--kel-card-gap);
    }
  `,
})
export class TravelApprovalDetail extends PendingOnlyPage<TravelRecord[]> {
  readonly #expenses = inject(ExpensesService);
  readonly #domains = inject(KelNgUiDomainsService);
  #groundwork?: Promise<unknown>;

  override service = inject(TravelService);
  override prtFunc = operationOf(this.service, 'getTravelsByKey');

  /**
   * In a browser, the travel's card shows this template in a dialog when the user views the travel.
   */
  readonly travelTemplate = viewChild.required<TemplateRef<unknown>>('travel');

  constructor() {
    super();
    this.viewName.set('FenwaExpenses_Travels_Closed');
  }

  override start(): Promise<void> {
    const states = this.#domains
      .getDomainValues('PAY_EXP_TRAVEL_STATUS')
      .catch(nothingIfUnread)
      .then((values) => this.service.setStatusValues(values ?? []));
    this.#groundwork = askedEarly(Promise.all([states, this.#expenses.loadUserConfig()]));
    return super.start();
  }

  override async afterGet(): Promise<void> {
    const [first] = this.contentPrt() ?? [];
    // If the travel has legs, a refusal or an empty reply must not hide them from the approver.
    const legs = this.service.getDisplacements(first.ID, noneUnless(hasLegs(first)));
    [first.DISPLACEMENTS] = await this.unlessOvertaken(Promise.all([legs, this.#groundwork]));
    await super.afterGet();
  }

  protected travelWithId(id: unknown): TravelRecord | undefined {
    return this.contentPrt()?.find(({ ID }) => ID === id);
  }
}
