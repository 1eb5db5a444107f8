// Cells have dates in UTC, and events in local time. Here, both are numbers of whole days since
// 1970, so that a change to or from summer time can't shift them.
import dayjs, { type Dayjs } from 'dayjs';
import utc from 'dayjs/plugin/utc';

dayjs.extend(utc);

export const MINUTES_A_DAY = 1440;
const MS_A_DAY = 86_400_000;

/** The first and the last day, both included. */
export type DayRange = [first: number, last: number];

/** `month` counts from 0, and may overflow as in `Date`. */
export function dayAt(year: number, month: number, date: number): number {
  return Date.UTC(year, month, date) / MS_A_DAY;
}

/** The day of a date in the date's own time zone, which is either local or UTC. */
export function dayOf(date: Dayjs): number {
  return dayAt(date.year(), date.month(), date.date());
}

/** "YYYYMMDD" */
export function dayKey(day: number): string {
  const date = new Date(day * MS_A_DAY);
  return String(
    date.getUTCFullYear() * 10_000 + (date.getUTCMonth() + 1) * 100 + date.getUTCDate(),
  );
}

export function dayOfKey(key: string): number {
  return dayAt(Number(key.slice(0, 4)), Number(key.slice(4, 6)) - 1, Number(key.slice(6)));
}

export function utcDate(day: number): Dayjs {
  return dayjs.utc(day * MS_A_DAY);
}

/** The start of the day, in local time. */
export function localDate(day: number): Dayjs {
  const date = utcDate(day);
  return dayjs(new Date(date.year(), date.month(), date.date()));
}

/** `firstWeekday` is 0 for weeks from Sunday, 1 for weeks from Monday. */
export function weekRange(day: number, firstWeekday: number): DayRange {
  const first = day - ((utcDate(day).day() - firstWeekday + 7) % 7);
  return [first, first + 6];
}

/** The whole weeks that contain the month of `date`. */
export function monthRange(date: Dayjs, firstWeekday: number): DayRange {
  const [first] = weekRange(dayAt(date.year(), date.month(), 1), firstWeekday);
  const [, last] = weekRange(dayAt(date.year(), date.month() + 1, 0), firstWeekday);
  return [first, last];
}

export function yearRange(date: Dayjs): DayRange {
  return [dayAt(date.year(), 0, 1), dayAt(date.year(), 11, 31)];
}

/** Reads a time or "HH:mm". Undefined if it's invalid. "24:00" is midnight, so 0. */
export function minuteOfDay(time: Dayjs | string | null | undefined): number | undefined {
  if (!time) return undefined;
  const [hours, minutes] =
    typeof time === 'string' ? time.split(':').map(Number) : [time.hour(), time.minute()];
  const minute = hours * 60 + minutes;
  return minute >= 0 && minute <= MINUTES_A_DAY ? minute % MINUTES_A_DAY : undefined;
}

/** The time as "HH:mm". After 24 hours it starts again at "00:00". */
export function clockText(minute: number | undefined): string {
  if (minute === undefined) return '';
  const parts = [Math.floor(minute / 60) % 24, minute % 60];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}

/** `minute` counts from midnight. The date is one on which no time zone changes its clocks. */
export function timeAt(minute: number): Dayjs {
  return dayjs(new Date(2001, 0, 15, 0, minute));
}
