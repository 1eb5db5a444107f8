import { Component, inject, input } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { KelNgUiField } from '@framework/fields/field/field';
import type { FieldConfig } from '@framework/fields/field/field-config';
import { dateField } from '@framework/fields/field/field-records';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { followStart } from '@framework/records/follow-answer';
import { LookUp } from '@framework/records/look-up';
import { RecordField } from '@framework/records/record-field';
import { RecordScreen } from '@framework/records/record-screen';
import { FormBase } from '@framework/screens/bases/form-base';
import { noneIfRefused } from '@framework/screens/bases/form-reads';
import { UnreadList } from '@framework/screens/unread-list';
import { propose } from '@framework/view-config/proposals';
import { isLocked } from '@framework/view-config/switched-fields';
import { HuxNgEventsService } from '../team/consult-service';
import type { AvailabilityForm, AvailabilityRule } from './availability-records';
import { AvailabilityService } from './availability-service';

/** The days, hours and reason of an availability record. Its opener names the view. */
@Component({
  selector: 'app-dispo-record-form',
  imports: [KelNgUiField, RecordField, RecordScreen, UnreadList],
  template: `
    @if (loaded()) {
      @if (memberNames) {
        <p>{{ memberNames }}</p>
      }
      <div [recordScreen]="this">
        <record-field key="availParamId" [lookUp]="rules" />
        @if (!isEditable('availParamId') && rules.state() === 'failed') {
          <unread-list (again)="rules.load()" />
        }
      </div>
      @for (field of fields; track field.name) {
        <kel-ng-ui-field [id]="field.name" [context]="this" [field]="field" />
      }
    }
  `,
})
export class DispoRecordForm extends FormBase<AvailabilityForm> {
  /** "T" for extra work, "E" for a prevention roster. */
  readonly type = input<string>();

  readonly #availability = inject(AvailabilityService);
  readonly #colleagues = inject(KelColaboradorService);
  /** The team members whose days were selected in a planning of availability. */
  readonly #members = inject(HuxNgEventsService).getTeamMembersSel();

  /** By its rule the server tells what the record is for. */
  protected readonly rules = new LookUp<AvailabilityRule>({
    code: 'id',
    text: 'description',
    read: () => this.#readRules(),
  });

  protected readonly memberNames = this.#members
    .map((row) => row.CAD_NRE_EMPLOYEE_NOME_COMP || row.CAD_NRE_EMPLOYEE)
    .join(', ');

  protected readonly fields: FieldConfig[] = [
    dateField('dateTimeStart'),
    dateField('dateTimeEnd', 'dateTimeStart'),
    { name: 'horaInicio', type: 'time' },
    { name: 'horaFim', type: 'time' },
    { name: 'reason', type: 'text' },
    { name: 'obs', type: 'text' },
  ];

  constructor() {
    super();
    this.service.set(this.#availability);
  }

  /** A new record needs no change to be sent. */
  override needsChange(): boolean {
    return this.isEditMode();
  }

  override setFormDefaultValues(): void {
    super.setFormDefaultValues();
    const { dateTimeStart, dateTimeEnd } = this.form().controls;
    followStart(dateTimeStart, dateTimeEnd);
    void this.rules.load();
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

  /** Reads the rules. The form waits for them, and takes the rule of a list that has but one. */
  #readRules(): Promise<AvailabilityRule[]> {
    const rules = firstValueFrom(this.#availability.getRegras('', this.type()));
    const rule = this.form().controls['availParamId'];
    const question = { owner: this, target: rule, name: this.labelText('availParamId') };
    this.reads.ask(
      question,
      // A record that has its rule can do without the list.
      () => rules.catch(rule.value ? () => [] : noneIfRefused),
      (all) => {
        // A record may hold no more than the id of its rule.
        const own = all.find((one) => this.rules.same(one, rule.value));
        if (own && isLocked(rule)) rule.setValue(own);
        else if (all.length === 1 && !rule.value) propose(rule, all[0]);
      },
    );
    return rules;
  }
}
