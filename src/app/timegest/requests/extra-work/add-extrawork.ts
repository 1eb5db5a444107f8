import { Component } from '@angular/core';
import { ReactiveFormsModule, type FormGroup } from '@angular/forms';
import { firstValueFrom } from 'rxjs';
import { noneIfRefused } from '@framework/screens/bases/form-reads';
import { UnreadList } from '@framework/screens/unread-list';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { fieldOf } from '@framework/values/field-of';
import { timeIfComplete } from '@framework/values/typed-time';
import { propose } from '@framework/view-config/proposals';
import { switchControl, unlockControl } from '@framework/view-config/switched-fields';
import { compactDay } from '../../markings/server-day';
import { RequestMarkings } from '../frame/request-markings';
import { ROW_PIECES } from '../frame/request-row';
import { type Period } from '../frame/request-rows';
import { AllocationAccountsAuto } from './allocation-accounts-auto';
import { ExtraWorkForm } from './extra-work-form';
import { EXTRA_WORK, ExtraWorkRequestItem } from './extra-work-request';
import type { TypeCheckItem } from './extra-work-service';
import { ExtraworkTypeSelect } from './extra-work-selects';
import { WorkAndReason } from './work-and-reason';

const EMERGENCY = 'E';
const CALLED_IN = 'C';

/** The period of a row. `false` if a part of it is missing, or if it ends before it starts. */
function wholePeriod({ controls }: FormGroup) {
  const period = {
    dtIni: compactDay(controls['dataInicio']?.value),
    hrIni: timeIfComplete(controls['horaInicio']?.value),
    dtFim: compactDay(controls['dataFim']?.value),
    hrFim: timeIfComplete(controls['horaFim']?.value),
  };
  const { dtIni, hrIni, dtFim, hrFim } = period;
  return Object.values(period).every(Boolean) && dtIni + hrIni <= dtFim + hrFim && period;
}

@Component({
  selector: 'add-extrawork',
  imports: [
    AllocationAccountsAuto,
    ExtraworkTypeSelect,
    ReactiveFormsModule,
    RequestMarkings,
    ROW_PIECES,
    UnreadList,
    WorkAndReason,
  ],
  templateUrl: './add-extrawork.html',
})
export class AddExtrawork extends ExtraWorkForm {
  protected override readonly onlyIf = {
    displacement: (row: FormGroup) =>
      fieldOf(row.get('tipoPlan')?.value, 'value') === EMERGENCY &&
      this.mayBeFilled('displacement'),
  };

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_addTrabalhoSuplementar');
  }

  /** Starts with the type for extra work, which is sent if the list of types can't be loaded. */
  protected rowFor(period: Period): ExtraWorkRequestItem {
    return new ExtraWorkRequestItem({ ...period, tipoTrabalhoSuplementarId: EXTRA_WORK });
  }

  protected override setUpRules(row: FormGroup): void {
    super.setUpRules(row);
    const premium = row.get('premio');
    if (!premium) return;
    unlockControl(premium);
    switchControl(premium, false);
    // The server decides whether call-out pay is due. An empty reply changes nothing.
    this.reads.follow(row, {
      owner: premium,
      target: premium,
      name: this.labelText('premio'),
      about: () => wholePeriod(row),
      // If the server refuses this request, the work has no type, and no call-out pay is due.
      read: (period): Promise<TypeCheckItem[]> =>
        firstValueFrom(this.service.getTipoTrabalhoSup({ cadNre: this.employee, ...period })).catch(
          (failure) => [...noneIfRefused(failure), {}],
        ),
      use: (items) => {
        if (!items.length) return;
        const isCall = items[0].extraworkType === CALLED_IN;
        // If no call-out pay is due, the reply replaces even a value that the user has chosen.
        if (!isCall) premium.markAsPristine();
        propose(premium, new DomainValue({ value: isCall ? 'S' : 'N' }));
        switchControl(premium, isCall);
      },
    });
  }
}
