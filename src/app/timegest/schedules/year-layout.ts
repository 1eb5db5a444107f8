import type { Dayjs } from 'dayjs';
import type { CalendarLocale } from '@framework/calendar/state/calendar-locale';
import { daysOf, periodOf, type DayList, type PeriodMode } from '../planner/periods';

export interface MonthEntry {
  /** The month's last instant. */
  date: Dayjs;
  name: string;
  month: DayList;
}

const FIVE_WEEKS = 35;

const weekdayIndex = (date: Dayjs, firstWeekday: number) => (date.day() - firstWeekday + 7) % 7;

/** Which row of the month's calendar contains the day, counted from 1. */
export function weekOfMonth(date: Dayjs, firstWeekday: number): number {
  return Math.ceil((weekdayIndex(date.startOf('month'), firstWeekday) + date.date()) / 7);
}

/** A month's days. In the year view, empty cells come first, so that all weekdays are aligned. */
export function monthDays(date: Dayjs, mode: PeriodMode, firstWeekday: number): DayList {
  const list = daysOf(periodOf(date, 'M', firstWeekday));
  const blanks = mode === 'Y' ? weekdayIndex(date.startOf('month'), firstWeekday) : 0;
  return padded(list, blanks, 0);
}

/**
 * The months of the date's year. `lastWeekDay` is the number of columns that the year view needs
 * beyond five weeks.
 */
export function yearMonths(date: Dayjs, mode: PeriodMode, locale: CalendarLocale) {
  const { firstWeekday, monthNames } = locale;
  const ends = monthNames.map((_, month) => date.startOf('year').month(month).endOf('month'));
  const inSixthWeek = ends.filter((end) => weekOfMonth(end, firstWeekday) > 5);
  const lastWeekDay = 1 + Math.max(0, ...inSixthWeek.map((end) => weekdayIndex(end, firstWeekday)));
  const width = mode === 'Y' ? FIVE_WEEKS + lastWeekDay : 0;
  const months = ends.map((end): MonthEntry => ({
    date: end,
    name: monthNames[end.month()],
    month: padded(monthDays(end, mode, firstWeekday), 0, width),
  }));
  return { months, lastWeekDay };
}

function padded({ dates }: DayList, before: number, width: number): DayList {
  const length = Math.max(width, before + dates.length);
  const cells = Array.from({ length }, (_, index) => dates[index - before] ?? '');
  return { days: cells.map((date) => Number(date.slice(6))), dates: cells };
}
