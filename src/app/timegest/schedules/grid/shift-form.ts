import { Component, inject, input } from '@angular/core';
import type { FieldConfig } from '@framework/fields/field/field-config';
import { autoField, dateField } from '@framework/fields/field/field-records';
import { followPlanStart } from '@framework/records/follow-answer';
import { FormBase } from '@framework/screens/bases/form-base';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { FieldPairs } from '../change/field-pairs';
import { scheduleCode, type DailyScheduleOption } from '../schedule-records';
import { HuxNgSchedulesService } from '../schedules-service';
import type { ShiftPlan } from './shift-plan';

/** Sets a daily schedule on consecutive days of a schedule, or clears these days. */
@Component({
  selector: 'hux-ng-schedule-shift-form',
  imports: [FieldPairs],
  template: `
    @if (loaded()) {
      <field-pairs [context]="this" [pairs]="fields" />
    }
  `,
})
export class ShiftForm extends FormBase<ShiftPlan> {
  readonly #schedules = inject(HuxNgSchedulesService);

  readonly schedule = input.required<unknown>();
  readonly dates = input<string[]>();

  protected readonly fields: FieldConfig[][] = [
    [dateField('dataInicio'), dateField('dataFim', 'dataInicio')],
    [
      autoField<DailyScheduleOption>('horarioDiario', {
        code: 'CD_HOR_DIARIO',
        text: 'DESIG',
        show: this.#schedules.displayDailySchedule,
        search: (text, _, stored) => this.getDailySchedules(stored ?? text),
      }),
      {
        name: 'tipoDia',
        type: 'domainSelect',
        domainName: 'PAY_TG_ASS_SCH_DIA_TURNO',
        defaultValue: '0',
        forceFirst: false,
      },
    ],
  ];

  constructor() {
    super();
    this.service.set({ set: (plan: ShiftPlan) => this.#save(plan) });
    this.viewName.set(`${this.viewService.getAppName()}SchedulesShiftForm`);
  }

  override getLabel(key: string): string | false {
    const label = super.getLabel(key);
    if (key !== 'title' || !label) return label;
    return label.replace('##X##', () => this.#schedules.displaySchedule(this.schedule()));
  }

  getDailySchedules(search: unknown) {
    return this.#schedules.getDailySchedules(search);
  }

  /** The prepared plan can be saved without a change. */
  override needsChange(): boolean {
    return false;
  }

  /** Enables the day type only while a daily schedule is chosen: other days have no type. */
  override setInitialValueCheck(): void {
    const { dataInicio, dataFim, horarioDiario: daily, tipoDia: dayType } = this.form().controls;
    followPlanStart(dataInicio, dataFim);
    const follow = (value: unknown) => {
      if (asText(fieldOf(value, 'CD_HOR_DIARIO')) && this.isEditable('tipoDia')) dayType?.enable();
      else dayType?.disable();
    };
    follow(this.content().horarioDiario);
    daily?.valueChanges.subscribe(follow);
    super.setInitialValueCheck();
  }

  /** The floating button belongs to the page behind the dialog. */
  override configFab(): void {}

  #save(plan: ShiftPlan) {
    const code = scheduleCode(this.schedule());
    return asText(plan.horarioDiario?.CD_HOR_DIARIO)
      ? this.#schedules.setDailySchedule(plan, code)
      : this.#schedules.delDailySchedule(plan, code);
  }
}
