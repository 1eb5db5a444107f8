import type { Dayjs } from 'dayjs';
import { ISO_MASK } from '@framework/values/date-formats';
import { heldDay, readDate } from '@framework/values/read-date';

/** A date, or a day as the server writes it, most often with the year first. Nothing for all else. */
export function readDay(value: unknown): Dayjs | undefined {
  const isText = typeof value === 'string' || typeof value === 'number';
  // The time is cut off, since a midnight in UTC is the evening before west of Greenwich.
  const day = readDate(isText ? String(value).replace(/[T ]\d\d:.*$/, '') : value, ISO_MASK);
  return day.isValid() ? heldDay(day) : undefined;
}

/** In that mask; "" for what is no day. */
export const writeDay = (value: unknown, mask: string): string =>
  readDay(value)?.format(mask) ?? '';

/** "20260310", as the readers of time send a day. */
export const compactDay = (value: unknown): string => writeDay(value, 'YYYYMMDD');
