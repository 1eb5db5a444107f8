import { Component, inject, input } from '@angular/core';
import { KelNgUiField } from '@framework/fields/field/field';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { FormBase } from '@framework/screens/bases/form-base';
import { HuxNgEventsService } from '../team/consult-service';
import type { AvailabilityForm } from './availability-records';
import { AvailabilityService } from './availability-service';

/** The days, hours and reason of an availability record. Its opener names the view. */
@Component({
  selector: 'app-dispo-record-form',
  imports: [KelNgUiField],
  template: `
    @if (loaded()) {
      @if (memberNames) {
        <p>{{ memberNames }}</p>
      }
      @for (field of fields; track field[0]) {
        <kel-ng-ui-field
          [id]="field[0]"
          [type]="field[1]"
          [context]="this"
          [controller]="form().get(field[0])"
          [isVisible]="isVisible(field[0])"
          [isEditable]="isEditable(field[0])"
          [isRequired]="isRequired(field[0])"
          [placeholder]="getLabel(field[0])"
        />
      }
    }
  `,
})
export class DispoRecordForm extends FormBase<AvailabilityForm> {
  /** "T" for extra work, "E" for a prevention roster. */
  readonly type = input<string>();

  readonly #colleagues = inject(KelColaboradorService);
  /** Those whose days were selected in a planning of availability. */
  readonly #members = inject(HuxNgEventsService).getTeamMembersSel();

  protected readonly memberNames = this.#members
    .map((row) => row.CAD_NRE_EMPLOYEE_NOME_COMP || row.CAD_NRE_EMPLOYEE)
    .join(', ');

  protected readonly fields = [
    ['dateTimeStart', 'date'],
    ['dateTimeEnd', 'date'],
    ['horaInicio', 'time'],
    ['horaFim', 'time'],
    ['reason', 'text'],
    ['obs', 'text'],
  ] as const;

  constructor() {
    super();
    this.service.set(inject(AvailabilityService));
  }

  /** A record that names nobody is for the selected team members, else for the selected employee. */
  override getFormValues(): void {
    super.getFormValues();
    const record = this.content();
    if (record.colaboradores.some((row) => row.CAD_NRE_EMPLOYEE)) return;
    const CAD_NRE_EMPLOYEE = this.#colleagues.getSelectedOrOwn();
    record.colaboradores = this.#members.length
      ? this.#members
      : [{ CAD_NRE_EMPLOYEE, CAD_NRE_EMPLOYEE_NOME_COMP: '' }];
  }
}
