import { computed, inject, type Signal } from '@angular/core';
import type { Dayjs } from 'dayjs';
import { ConfigService } from '@core/config/config-service';
import { calendarLocale, type CalendarLocale } from '@framework/calendar/state/calendar-locale';
import { dayKey, dayOf, localDate, weekRange } from '@framework/calendar/state/days';

export type PeriodMode = 'Y' | 'M' | 'W';
export type Direction = 'add' | 'subtract';

/** Day numbers, and the same days as "YYYYMMDD". An empty cell is 0 in `days` and "" in `dates`. */
export interface DayList {
  days: number[];
  dates: string[];
}

const UNITS = { Y: 'year', M: 'month', W: 'week' } as const;

/**
 * The names of months and weekdays, and the first day of the week, in the current language. Call it
 * in an injection context.
 */
export function injectCalendarLocale(): Signal<CalendarLocale> {
  const config = inject(ConfigService);
  return computed(() => calendarLocale(config.getLanguage()));
}

/** The first and the last instant of the year, month or week that holds `date`. */
export function periodOf(date: Dayjs, mode: PeriodMode, firstWeekday: number): [Dayjs, Dayjs] {
  if (mode !== 'W') return [date.startOf(UNITS[mode]), date.endOf(UNITS[mode])];
  const [first, last] = weekRange(dayOf(date), firstWeekday);
  return [localDate(first), localDate(last).endOf('day')];
}

export function daysOf([first, last]: [Dayjs, Dayjs]): DayList {
  const start = dayOf(first);
  const dates = Array.from({ length: dayOf(last) - start + 1 }, (_, n) => dayKey(start + n));
  return { days: dates.map((date) => Number(date.slice(6))), dates };
}

/** From five years before `date` to five years after it. */
export function yearsAround(date: Dayjs): number[] {
  return Array.from({ length: 11 }, (_, n) => date.year() - 5 + n);
}

export function stepped(date: Dayjs, mode: PeriodMode, direction?: Direction): Dayjs {
  return direction ? date[direction](1, UNITS[mode]) : date;
}

/**
 * The same day in another month or year. If its week would end after the chosen month or year, this
 * returns the week before, since the toolbar shows the month and year of a week's last day.
 */
export function movedTo(
  date: Dayjs,
  unit: 'month' | 'year',
  value: number,
  mode: PeriodMode,
  firstWeekday: number,
): Dayjs {
  const moved = date.set(unit, value);
  const [, last] = periodOf(moved, mode, firstWeekday);
  return mode === 'W' && last.get(unit) !== value ? moved.subtract(1, 'week') : moved;
}
