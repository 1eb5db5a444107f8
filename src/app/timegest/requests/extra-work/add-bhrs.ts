import { Component, inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { ViewField } from '@framework/fields/view-field/view-field';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';
import { noneIfRefused } from '@framework/screens/bases/form-reads';
import { UnreadList } from '@framework/screens/unread-list';
import { propose } from '@framework/view-config/proposals';
import { ROW_PIECES } from '../frame/request-row';
import type { Period } from '../frame/request-rows';
import { ExtraWorkForm } from './extra-work-form';
import { ExtraWorkRequestItem, HOUR_BANK } from './extra-work-request';
import { WorkAndReason } from './work-and-reason';

/**
 * The form to request time for the hour bank. Whether call-out pay is due depends on the employee,
 * so the user can't choose it.
 */
@Component({
  selector: 'add-bhrs',
  imports: [ROW_PIECES, UnreadList, ViewField, WorkAndReason],
  templateUrl: './add-bhrs.html',
})
export class AddBhrs extends ExtraWorkForm {
  readonly #domains = inject(DomainsParamsService);

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_addBhrs');
  }

  protected override setUpRules(row: FormGroup): void {
    super.setUpRules(row);
    const premium = row.get('premio');
    if (!premium) return;
    const read = () =>
      Promise.all([
        this.mayBeFilled('premio') ? this.service.getPremioChamada().catch(noneIfRefused) : 'N',
        this.#domains.getDomainValues('SIM_NAO'),
      ]);
    const lookUp = { owner: row, target: premium, name: this.labelText('premio') };
    this.reads.ask(lookUp, read, ([own, values]) => {
      const found = values.find(({ value }) => value === own);
      // If call-out pay is due, send that even if its label could not be loaded.
      propose(premium, found ?? (own === 'S' ? new DomainValue({ value: own }) : ''));
    });
  }

  protected rowFor(period: Period): ExtraWorkRequestItem {
    const row = new ExtraWorkRequestItem({ ...period, tipoTrabalhoSuplementarId: HOUR_BANK });
    delete row.contaImputacao;
    return row;
  }
}
