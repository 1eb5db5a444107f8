import type { Dayjs } from 'dayjs';
import { ISO_MASK } from '@framework/values/date-formats';
import { atNoon, readDate } from '@framework/values/read-date';

/**
 * Reads a date object or a text. Tries the year first, as the server mostly writes it. Returns
 * `undefined` for anything that isn't a date.
 */
export function readDay(value: unknown): Dayjs | undefined {
  const isText = typeof value === 'string' || typeof value === 'number';
  // Drop the time: midnight in UTC is still the day before in places west of Greenwich.
  const day = readDate(isText ? String(value).replace(/[T ]\d\d:.*$/, '') : value, ISO_MASK);
  return day.isValid() ? atNoon(day) : undefined;
}

/** Formats a day with `mask`. Returns "" for anything that is no day. */
export const formatDay = (value: unknown, mask: string): string =>
  readDay(value)?.format(mask) ?? '';

/** Formats a day as "20260310", as most requests about working time need it. */
export const compactDay = (value: unknown): string => formatDay(value, 'YYYYMMDD');
