import { Component, inject, signal } from '@angular/core';
import { ReactiveFormsModule, type FormGroup } from '@angular/forms';
import { firstValueFrom } from 'rxjs';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { compactDay } from '../../markings/server-day';
import { RequestCalls } from '../frame/request-calls';
import { setEnabled } from '../frame/request-form';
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

@Component({
  selector: 'add-extrawork',
  imports: [
    AllocationAccountsAuto,
    ExtraworkTypeSelect,
    ReactiveFormsModule,
    RequestMarkings,
    ROW_PIECES,
    WorkAndReason,
  ],
  templateUrl: './add-extrawork.html',
})
export class AddExtrawork extends ExtraWorkForm {
  /** One for all rows: it follows the planning type that was chosen last. */
  protected readonly asksDisplacement = signal(false);

  readonly #employee = inject(RequestCalls).employee();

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
    this.whenChanged(row, 'tipoPlan', (plan) => {
      this.asksDisplacement.set(fieldOf(plan, 'value') === EMERGENCY);
      if (!this.asksDisplacement()) row.get('displacement')?.setValue('');
      this.#freeDisplacements();
    });
    for (const key of ['dataInicio', 'dataFim'] as const) {
      this.whenChanged(row, key, () => this.#checkType(row));
    }
    for (const key of ['horaInicio', 'horaFim'] as const) {
      this.whenChanged(row, key, (hour) => {
        if (asText(hour).length === 'HH:mm'.length) this.#checkType(row);
      });
    }
  }

  /** Hidden and empty, a required displacement would hold the request back unseen. */
  #freeDisplacements(): void {
    for (const row of this.rows()) {
      const displacement = row.get('displacement');
      const counts = this.asksDisplacement() || !!displacement?.value;
      setEnabled(displacement, counts && this.mayBeFilled('displacement'));
    }
  }

  /** The server says whether the period earns the call premium. No answer changes nothing. */
  #checkType(row: FormGroup): void {
    const { dataInicio, horaInicio, dataFim, horaFim, premio } = row.controls;
    const period = {
      dtIni: compactDay(dataInicio?.value),
      hrIni: asText(horaInicio?.value),
      dtFim: compactDay(dataFim?.value),
      hrFim: asText(horaFim?.value),
    };
    if (!premio || !Object.values(period).every(Boolean)) return;
    const check = this.service.getTipoTrabalhoSup({ cadNre: this.#employee, ...period });
    this.reads.ask(premio, firstValueFrom(check), (items) => {
      if (!items?.length) return;
      const isCall = items[0].extraworkType === CALLED_IN;
      premio.setValue(new DomainValue({ value: isCall ? 'S' : 'N' }));
      if (isCall && this.mayBeFilled('premio')) premio.enable();
      else premio.disable();
    });
  }
}
