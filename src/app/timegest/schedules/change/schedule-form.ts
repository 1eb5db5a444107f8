import { Component, computed, inject } from '@angular/core';
import dayjs from 'dayjs';
import { ConfigService } from '@core/config/config-service';
import type { FieldConfig } from '@framework/fields/field/field-config';
import { dateField } from '@framework/fields/field/field-records';
import { CustomOrdinalPipe } from '@framework/pipes/display-pipes';
import { followPlanStart, startAnewWith } from '@framework/records/follow-answer';
import { FormBase } from '@framework/screens/bases/form-base';
import { fieldOf } from '@framework/values/field-of';
import { compactDay } from '../../markings/server-day';
import { SchedulePeriods } from '../../requests/schedule-swap/schedule-periods';
import { scheduleField } from '../filter-configs';
import { HuxNgSchedulesService } from '../schedules-service';
import { FieldPairs } from './field-pairs';
import type { ScheduleChange } from './schedule-change';

@Component({
  selector: 'hux-ng-schedule-form',
  imports: [FieldPairs, SchedulePeriods],
  template: `
    @if (loaded()) {
      <field-pairs [context]="this" [pairs]="fields" />
      <schedule-periods [schedule]="form().get('horario')?.value" [names]="periodNames()" />
    }
  `,
})
export class ScheduleForm extends FormBase<ScheduleChange> {
  readonly #schedules = inject(HuxNgSchedulesService);
  readonly #config = inject(ConfigService);

  protected readonly fields: FieldConfig[][] = [
    [dateField('dataInicio'), dateField('dataFim', 'dataInicio')],
    [
      dateField('dataComunicacao'),
      { name: 'premio', type: 'domainSelect', domainName: 'SIM_NAO', defaultValue: 'N' },
    ],
    [
      { name: 'tipo', type: 'domainSelect', domainName: 'PAY_TG_ASS_SCH_TIPO_HOR' },
      {
        ...scheduleField('horario', this.#schedules, (value) => this.getSchedules(value)),
        dependsOn: () => this.form().get('tipo')?.value?.value,
      },
    ],
    [
      { name: 'nrMarcacoes', type: 'number' },
      { name: 'nrMarcacoesMax', type: 'number' },
    ],
  ];

  protected readonly periodNames = computed(() => {
    const isEnglish = this.#config.getLanguage() === 'en';
    const ordinal = (n: number) => (isEnglish ? new CustomOrdinalPipe().transform(n) : `${n}º`);
    return [1, 2].map((n) => `${ordinal(n)} ${this.labelText('periodo')}`);
  });

  constructor() {
    super();
    this.service.set(this.#schedules);
    this.viewName.set(`${this.viewService.getAppName()}SchedulesForm`);
  }

  getSchedules(search: unknown) {
    return this.#schedules.getSchedules(
      search,
      compactDay(dayjs()),
      this.form().get('tipo')?.value?.value,
    );
  }

  /** Each schedule belongs to one type, so another type clears the chosen schedule. */
  override setInitialValueCheck(): void {
    const { dataInicio, dataFim, tipo, horario } = this.form().controls;
    followPlanStart(dataInicio, dataFim);
    startAnewWith(tipo, () => fieldOf(tipo.value, 'value'), horario);
    super.setInitialValueCheck();
  }

  /** The floating button belongs to the page behind the dialog. */
  override configFab(): void {}
}
