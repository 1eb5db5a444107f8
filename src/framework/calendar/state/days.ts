// Cells are days of UTC and events are local days. Both are counted here as whole days since 1970,
// which no change of the clock can lengthen or shorten.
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

/** The day that a value shows in its own offset. */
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

/** The start of that day where the user is. */
export function localDate(day: number): Dayjs {
  const date = utcDate(day);
  return dayjs(new Date(date.year(), date.month(), date.date()));
}

/** `firstWeekday` is 0 for weeks from Sunday, 1 for weeks from Monday. */
export function weekRange(day: number, firstWeekday: number): DayRange {
  const first = day - ((utcDate(day).day() - firstWeekday + 7) % 7);
  return [first, first + 6];
}

/** The whole weeks that hold the month of `date`. */
export function monthRange(date: Dayjs, firstWeekday: number): DayRange {
  const [first] = weekRange(dayAt(date.year(), date.month(), 1), firstWeekday);
  const [, last] = weekRange(dayAt(date.year(), date.month() + 1, 0), firstWeekday);
  return [first, last];
}

export function yearRange(date: Dayjs): DayRange {
  return [dayAt(date.year(), 0, 1), dayAt(date.year(), 11, 31)];
}

/** Of a time or a "HH:mm"; nothing for what is neither. "24:00" is midnight. */
export function minuteOfDay(time: Dayjs | string | null | undefined): number | undefined {
  if (!time) return undefined;
  const [hours, minutes] =
    typeof time === 'string' ? time.split(':').map(Number) : [time.hour(), time.minute()];
  const minute = hours * 60 + minutes;
  return minute >= 0 && minute <= MINUTES_A_DAY ? minute % MINUTES_A_DAY : undefined;
}

/** "HH:mm" on the clock, so past midnight it begins again. */
export function clockText(minute: number | undefined): string {
  if (minute === undefined) return '';
  const parts = [Math.floor(minute / 60) % 24, minute % 60];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}

/** That time on a day that has all its hours in every time zone. */
export function timeAt(minute: number): Dayjs {
  return dayjs(new Date(2001, 0, 15, 0, minute));
}
