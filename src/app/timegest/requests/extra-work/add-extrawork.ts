import { Component } from '@angular/core';
import { ReactiveFormsModule, type FormGroup } from '@angular/forms';
import { firstValueFrom } from 'rxjs';
import { UnreadList } from '@framework/screens/unread-list';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { propose, startAnew } from '@framework/view-config/proposals';
import { compactDay } from '../../markings/server-day';
import { RequestMarkings } from '../frame/request-markings';
import { ROW_PIECES } from '../frame/request-row';
import { type Period } from '../frame/request-rows';
import { AllocationAccountsAuto } from './allocation-accounts-auto';
import { ExtraWorkForm } from './extra-work-form';
import { EXTRA_WORK, ExtraWorkRequestItem } from './extra-work-request';
import { ExtraworkTypeSelect } from './extra-work-selects';
import { WorkAndReason } from './work-and-reason';

const EMERGENCY = 'E';
const CALLED_IN = 'C';

/** Nothing while the hour is being typed. */
function wholeHour(value: unknown): string {
  const hour = asText(value);
  return hour.length === 'HH:mm'.length ? hour : '';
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

  /** Never the hour bank's type: while the list of types is unread, this one goes out. */
  protected rowFor(period: Period): ExtraWorkRequestItem {
    return new ExtraWorkRequestItem({ ...period, tipoTrabalhoSuplementarId: EXTRA_WORK });
  }

  protected override setUpRules(row: FormGroup): void {
    super.setUpRules(row);
    row.get('premio')?.disable();
    for (const key of ['dataInicio', 'dataFim', 'horaInicio', 'horaFim'] as const) {
      this.whenChanged(row, key, () => this.#checkType(row));
    }
  }

  /** A premium that is due also counts where the organisation has hidden or locked the field. */
  override getFormValues(): void {
    super.getFormValues();
    const request = this.content();
    const premiumOf = (index: number) => this.rows()[index].get('premio')?.value;
    request.trabalhos = request.trabalhos.map((row, at) => ({ premio: premiumOf(at), ...row }));
  }

  /** The server says whether the period earns the call premium. An empty answer changes nothing. */
  #checkType(row: FormGroup): void {
    const { dataInicio, horaInicio, dataFim, horaFim, premio } = row.controls;
    const period = {
      dtIni: compactDay(dataInicio?.value),
      hrIni: wholeHour(horaInicio?.value),
      dtFim: compactDay(dataFim?.value),
      hrFim: wholeHour(horaFim?.value),
    };
    // An answer about the former period says nothing of this one.
    this.reads.drop(row);
    if (!premio || !Object.values(period).every(Boolean)) return;
    // What was chosen for the former period is no choice for this one.
    startAnew(premio, premio.value);
    const check = this.service.getTipoTrabalhoSup({ cadNre: this.employee, ...period });
    const read = () => firstValueFrom(check);
    const question = { owner: row, target: premio, name: this.labelText('premio') };
    this.reads.ask(question, read, (items) => {
      if (!items.length) return;
      const isCall = items[0].extraworkType === CALLED_IN;
      // Where none is due, there was nothing to choose.
      if (!isCall) premio.markAsPristine();
      propose(premio, new DomainValue({ value: isCall ? 'S' : 'N' }));
      if (isCall && this.mayBeFilled('premio')) premio.enable();
      else premio.disable();
    });
  }
}
