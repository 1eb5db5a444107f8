import { Component, inject, input } from '@angular/core';
import { KelNgUiField } from '@framework/fields/field/field';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { FormBase } from '@framework/screens/bases/form-base';
import type { AvailabilityForm } from './availability-records';
import { AvailabilityService } from './availability-service';

/** The days, hours and reason of an availability record. Its opener names the view. */
@Component({
  selector: 'app-dispo-record-form',
  imports: [KelNgUiField],
  template: `
    @if (loaded()) {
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

  /** A record that names nobody is the selected employee's. */
  override getFormValues(): void {
    super.getFormValues();
    for (const row of this.content().colaboradores) {
      row.CAD_NRE_EMPLOYEE ||= this.#colleagues.getSelectedOrOwn();
    }
  }
}
