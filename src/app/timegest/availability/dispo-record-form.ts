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

/**
 * The days, hours and reason of an availability record. The parent component sets the view's name.
 */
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
  /** "T" for extra work, "E" for the on-call roster. */
  readonly type = input<string>();

  readonly #availability = inject(AvailabilityService);
  readonly #colleagues = inject(KelColaboradorService);
  /** The team members whose days the user selected in the availability planning. */
  readonly #members = inject(HuxNgEventsService).getTeamMembersSel();

  /**
   * The rules to choose from. The chosen one tells the server what the employee is available for.
   */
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

  /** A new record can be saved without a change. */
  override needsChange(): boolean {
    return this.isEditMode();
  }

  override setFormDefaultValues(): void {
    super.setFormDefaultValues();
    const { dateTimeStart, dateTimeEnd } = this.form().controls;
    followStart(dateTimeStart, dateTimeEnd);
    void this.rules.load();
  }

  /**
   * A record without an employee is for the selected team members, or else the selected employee.
   */
  override getFormValues(): void {
    super.getFormValues();
    const record = this.content();
    if (record.colaboradores.some((row) => row.CAD_NRE_EMPLOYEE)) return;
    const CAD_NRE_EMPLOYEE = this.#colleagues.getSelectedOrOwn();
    record.colaboradores = this.#members.length
      ? this.#members
      : [{ CAD_NRE_EMPLOYEE, CAD_NRE_EMPLOYEE_NOME_COMP: '' }];
  }

  /** Loads the rules. A save waits for them, since a single rule is chosen automatically. */
  #readRules(): Promise<AvailabilityRule[]> {
    const rules = firstValueFrom(this.#availability.getRegras('', this.type()));
    const rule = this.form().controls['availParamId'];
    const lookUp = { owner: this, target: rule, name: this.labelText('availParamId') };
    this.reads.ask(
      lookUp,
      // A record that already has a rule can be saved without the list.
      () => rules.catch(rule.value ? () => [] : noneIfRefused),
      (all) => {
        // A stored record may contain only the id of its rule. A locked field needs the whole rule.
        const own = all.find((one) => this.rules.same(one, rule.value));
        if (own && isLocked(rule)) rule.setValue(own);
        else if (all.length === 1 && !rule.value) propose(rule, all[0]);
      },
    );
    return rules;
  }
}
