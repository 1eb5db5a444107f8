import type { Dayjs } from 'dayjs';
import { readDate } from '@framework/values/read-date';
import type { CalendarEventType, KelNgCalendarEvent } from './calendar-event';
import type { CalendarLocale } from './calendar-locale';
import { dayKey, dayOf, utcDate } from './days';

/** The type of the public holidays' events. */
export const FREE = 'FREE';
/** The type of placeholder events. The filters of the month view never hide them. */
export const FAKE = 'fake';
/** Five weeks and two days are enough for any month, whichever weekday it begins on. */
export const YEAR_COLUMNS = 37;

export interface CalendarDayCell {
  /** "YYYYMMDD" */
  key: string;
  name: string;
  nameFull: string;
  nameLetter: string;
  number: number;
  /** For the names of tour steps: day and month without leading zeros, so not unique. */
  id: string;
  isCurrentMonth: boolean;
  isToday: boolean;
  /** A public holiday. */
  isFreeDay: boolean;
  /** A rest day by the work schedule, such as a Sunday. */
  isNoWork: boolean;
  /** Midnight in UTC. Don't convert it to local time, where it could be the day before. */
  date: Dayjs;
  startWeek: boolean;
  endWeek: boolean;
  startMonth: boolean;
  /** The last cell of the fifth row. */
  endMonth: boolean;
  classDay?: string;
  /** Includes hidden events. */
  numEvents: number;
  events: KelNgCalendarEvent[];
  /** Only in the year view's default layout: the day's events, by the id of their type. */
  eventType?: Record<string, KelNgCalendarEvent[]>;
}

/** An empty cell, which pads a month in the year view to the length of the longest. */
export interface FillerCell {
  events: [];
}

export interface CalendarState {
  /** In local time. */
  date: Dayjs;
  monthName: string;
  year: number;
  /** The first and the last instant of the visible days, in UTC. */
  startDate: Dayjs;
  endDate: Dayjs;
  days: CalendarDayCell[];
  week: CalendarDayCell[];
  yearMonths: (CalendarDayCell | FillerCell)[][];
  visibleTypes: CalendarEventType[];
  /** The height of one event type's band in a day of the year view, in percent. */
  nEvents: number;
  nWeeks: number[];
  extraWeekDays: number;
  earliestEvent: { weekViewTop?: number };
}

export interface WorkDayRecord {
  DAY_DATE: string;
  FERIADO?: string | number;
  FERIADO_DESC?: string;
  REST_DAY_NORMAL?: string;
}

export interface WorkDayEntry {
  feriado: string;
  desc: string;
  restDayNormal: string;
}

export interface DayTable {
  /** By "YYYYMMDD". */
  days: Map<string, WorkDayEntry>;
  length: number;
}

export function dayTable(records: WorkDayRecord[]): DayTable {
  const entries = records.map((record): [string, WorkDayEntry] => [
    dayKey(dayOf(readDate(record.DAY_DATE, 'YYYY/MM/DD'))),
    {
      feriado: String(record.FERIADO ?? ''),
      desc: record.FERIADO_DESC ?? '',
      restDayNormal: record.REST_DAY_NORMAL ?? '',
    },
  ]);
  return { days: new Map(entries), length: records.length };
}

/** Whether a day is a holiday or rest day. Until both tables are loaded, no day is. */
export function dayMarks(key: string, workDays?: DayTable, noWorkDays?: DayTable) {
  const [work, rest] =
    workDays && noWorkDays ? [workDays.days.get(key), noWorkDays.days.get(key)] : [];
  return {
    isNoWork: rest?.restDayNormal === 'N',
    isFreeDay: rest?.feriado === '8' || !!work?.desc,
    holidayName: (rest ?? work)?.desc,
  };
}

/** The part of a cell that doesn't depend on events or holidays. */
export function cellAt(day: number, place: { month: number; row: number }, locale: CalendarLocale) {
  const date = utcDate(day);
  const column = (date.day() - locale.firstWeekday + 7) % 7;
  return {
    key: dayKey(day),
    name: locale.weekDays[column],
    nameFull: locale.weekDaysFull[column],
    nameLetter: locale.weekDaysLetter[column],
    number: date.date(),
    id: `${date.date()}${date.month() + 1}`,
    isCurrentMonth: date.month() === place.month,
    date,
    startWeek: column === 0,
    endWeek: column === 6,
    startMonth: column === 0 && place.row === 0,
    endMonth: column === 6 && place.row === 4,
  };
}

export function eventsByType(events: KelNgCalendarEvent[], types: CalendarEventType[]) {
  const byType = Object.fromEntries(types.map(({ id }) => [id, [] as KelNgCalendarEvent[]]));
  for (const event of events) if (Object.hasOwn(byType, event.type)) byType[event.type].push(event);
  return byType;
}

/** Removes the next month's days from a sixth week. */
export function cutStrip(cells: CalendarDayCell[]): CalendarDayCell[] {
  return cells.filter((cell, index) => index < 35 || cell.isCurrentMonth);
}

export function padStrips(months: CalendarDayCell[][]): CalendarState['yearMonths'] {
  const length = Math.max(...months.map((cells) => cells.length));
  return months.map((cells) =>
    Array.from(
      { length },
      (_, index): CalendarDayCell | FillerCell => cells[index] ?? { events: [] },
    ),
  );
}
