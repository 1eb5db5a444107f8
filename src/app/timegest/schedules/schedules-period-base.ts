import { computed, Directive, model, signal } from '@angular/core';
import dayjs, { type Dayjs } from 'dayjs';
import { KelNgDateService } from '@framework/dates/date-service';
import { ViewBase } from '@framework/screens/bases/view-base';
import {
  daysOf,
  injectCalendarLocale,
  movedTo,
  periodOf,
  stepped,
  yearsAround,
  type Direction,
  type PeriodMode,
} from '../planner/periods';
import { yearMonths } from './year-layout';

/** The year, month or week that a schedule screen shows, and the methods to change it. */
@Directive()
export abstract class SchedulesPeriodBase extends ViewBase {
  protected readonly locale = injectCalendarLocale();

  readonly mode = model<PeriodMode>('M');
  /** The last instant of the visible period. Before the screen starts, the current time. */
  readonly date = signal(dayjs());
  readonly years = yearsAround(this.date());

  readonly daysInWeek = computed(() => daysOf(this.#periodOf(this.date(), 'W')));
  readonly daysInMonth = computed(() => daysOf(this.#periodOf(this.date(), 'M')));
  readonly #year = computed(() => yearMonths(this.date(), 'Y', this.locale()));
  readonly monthsInYear = computed(() => this.#year().months);
  readonly lastWeekDay = computed(() => this.#year().lastWeekDay);

  override beforeGetView(): void {
    super.beforeGetView();
    this.#show(this.date());
  }

  update(direction?: Direction): void {
    this.#show(stepped(this.date(), this.mode(), direction));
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

  /** The first and the last day, in the installation's date format. */
  protected period(): [string, string] {
    const [first, last] = this.#periodOf(this.date());
    return [KelNgDateService.getDateStr(first), KelNgDateService.getDateStr(last)];
  }

  #show(date: Dayjs): void {
    this.date.set(this.#periodOf(date)[1]);
  }

  #periodOf(date: Dayjs, mode = this.mode()): [Dayjs, Dayjs] {
    return periodOf(date, mode, this.locale().firstWeekday);
  }

  #moveTo(unit: 'month' | 'year', value: number): void {
    this.date.set(movedTo(this.date(), unit, value, this.mode(), this.locale().firstWeekday));
  }
}
