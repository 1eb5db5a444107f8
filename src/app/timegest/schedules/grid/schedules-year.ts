import {
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  model,
  output,
  viewChild,
} from '@angular/core';
import { MatProgressBar } from '@angular/material/progress-bar';
import dayjs from 'dayjs';
import { injectCalendarTexts } from '@framework/calendar/events/calendar-texts';
import { EventStyles } from '@framework/calendar/events/event-styles';
import { SharedTip } from '@framework/calendar/events/shared-tip';
import { DragSelectContainer, DragSelectItem } from '@framework/calendar/select/drag-select';
import { ScreenSize } from '@framework/frame/screen/screen-size';
import { asText } from '@framework/values/texts';
import { injectCalendarLocale } from '../../planner/periods';
import { getEventClasses, getEventTooltip } from '../schedule-cells';
import type { ScheduleRow } from '../schedule-records';
import type { MonthEntry } from '../year-layout';

/** One row's days over a year: a line for each month, with the same weekdays below each other. */
@Component({
  selector: 'schedules-year',
  imports: [DragSelectContainer, DragSelectItem, EventStyles, MatProgressBar, SharedTip],
  templateUrl: './schedules-year.html',
  styleUrl: './schedules-year.scss',
  host: { '[style.--days]': 'weekDays().length' },
})
export class SchedulesYear {
  readonly label = input.required<string>();
  readonly months = input.required<MonthEntry[]>();
  /** The number of day columns after the first five weeks. */
  readonly lastWeekDay = input.required<number>();
  readonly row = input<ScheduleRow>();
  readonly holidays = input.required<Record<string, string | undefined>>();
  readonly loading = input(false);
  readonly selectable = input(false);
  /** Set when a selection starts, and turns the tooltips off. The parent component must reset it. */
  readonly selecting = model(false);
  /** The days as "YYYYMMDD". */
  readonly selected = output<string[]>();

  readonly container = viewChild.required<DragSelectContainer<string>>(DragSelectContainer);

  readonly #locale = injectCalendarLocale();
  protected readonly texts = injectCalendarTexts();
  readonly #shortNames = linkedSignal<string, boolean>({
    source: inject(ScreenSize).alias,
    computation: (size, previous) => size === 'md' || (size !== 'lg' && !!previous?.value),
  });

  protected readonly weekDays = computed(() => {
    const names = this.#shortNames() ? this.#locale().weekDaysLetter : this.#locale().weekDays;
    return Array.from({ length: 35 + this.lastWeekDay() }, (_, n) => names[n % 7].toUpperCase());
  });

  protected readonly lines = computed(() => {
    const today = dayjs().format('YYYYMMDD');
    return this.months().map(({ name, month }, index) => ({
      name,
      shown: this.#shortNames() ? this.#locale().monthsShort[index] : name,
      cells: month.dates.map((date, column) => {
        const day = this.row()?.InfoSchedule?.[date];
        const [number, tip, holiday] = [
          month.days[column],
          getEventTooltip(day),
          this.holidays()[date],
        ];
        const spoken = [`${number} ${name}`, holiday, ...tip.split('\n')]
          .filter(Boolean)
          .join(', ');
        const [code, colour] = [day?.DescDaily && day.CdHorDaily, day?.Color].map(asText);
        const isToday = date === today;
        return {
          date,
          number,
          tip,
          holiday,
          spoken,
          code,
          colour,
          isToday,
          classes: getEventClasses(day),
        };
      }),
    }));
  });

  protected readonly firstDay = computed(() => this.months()[0].month.dates.find(Boolean));

  protected endSelection(dates: string[]): void {
    this.container().clearSelection();
    this.selected.emit(dates);
  }
}
