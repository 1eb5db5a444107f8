import { Component, input } from '@angular/core';
import { KelNgUiField } from '@framework/fields/field/field';
import type { HuxNgSchedulesBase } from './schedules-base';

/** The filter fields of a schedule screen: type, schedule and employee. */
@Component({
  selector: 'schedule-filters',
  imports: [KelNgUiField],
  templateUrl: './schedule-filters.html',
  styles: ':host { display: contents; }',
})
export class ScheduleFilters {
  readonly view = input.required<HuxNgSchedulesBase>();
}
