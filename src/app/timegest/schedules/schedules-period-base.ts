import { computed, Directive, inject, model, signal } from '@angular/core';
import dayjs from 'dayjs';
import { KelNgDateService } from '@framework/dates/date-service';
import { ViewBase } from '@framework/screens/bases/view-base';
import {
  injectCalendarLocale,
  movedTo,
  periodOf,
  stepped,
  type Direction,
  type PeriodMode,
} from '../planner/periods';
import { HuxNgSchedulesService } from './schedules-service';

/** The year, month or week that a schedules view shows, and the ways to another. */
@Directive()
export abstract class SchedulesPeriodBase extends ViewBase {
  protected readonly service = inject(HuxNgSchedulesService);
  protected readonly locale = injectCalendarLocale();

  readonly mode = model<PeriodMode>('M');
  /** After a load it is the period's last instant. */
  readonly date = signal(dayjs());
  readonly years = this.service.makeYears(this.date());

  readonly daysInWeek = computed(() => {
    this.service.makeWeek(this.date());
    return this.service.getDaysInWeek();
  });

  readonly daysInMonth = computed(() => {
    this.service.makeDays(this.date(), 'M');
    return this.service.getDaysInMonth();
  });

  readonly #year = computed(() => {
    this.service.makeMonths(this.date(), 'Y');
    return [this.service.getMonthsInYear(), this.service.getLastWeekDay()] as const;
  });
  readonly monthsInYear = computed(() => this.#year()[0]);
  readonly lastWeekDay = computed(() => this.#year()[1]);

  update(direction?: Direction): void {
    this.date.set(stepped(this.date(), this.mode(), direction));
    this.reload();
  }

  /** January is 0. Without a month, back to today. */
  setMonth(index = -1): void {
    if (index < 0) this.date.set(dayjs());
    else this.#moveTo('month', index);
    this.update();
  }

  setYear(year: number): void {
    this.#moveTo('year', year);
    this.update();
  }

  showMonth(): void {
    this.mode.set('M');
    this.setMonth();
  }

  showMode(): string {
    const key = { Y: 'yearBtn', M: 'monthBtn', W: '' }[this.mode()];
    return key && this.labelText(key).toUpperCase();
  }

  protected abstract reload(): void;

  /** The first and the last day, in the installation's mask. */
  protected period(): [string, string] {
    const [first, last] = periodOf(this.date(), this.mode(), this.locale().firstWeekday);
    if (!last.isSame(this.date())) this.date.set(last);
    return [KelNgDateService.getDateStr(first), KelNgDateService.getDateStr(last)];
  }

  #moveTo(unit: 'month' | 'year', value: number): void {
    this.date.set(movedTo(this.date(), unit, value, this.mode(), this.locale().firstWeekday));
  }
}
