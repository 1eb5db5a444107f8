import dayjs from 'dayjs';
import { KelNgDateService } from '@framework/dates/date-service';
import { isDate } from '@framework/values/value-kinds';

/**
 * The value at a path such as "address.city", ready to show: a date is formatted, and an empty
 * object becomes "". `undefined` if a part of the path is missing. `maskDayjs: false` returns
 * day.js dates unformatted.
 */
export function valueAt(path: string, record: unknown, { maskDayjs = true } = {}): unknown {
  if (!record) return '';
  const value = path
    .split('.')
    .reduce<unknown>((step, key) => (step as Record<string, unknown> | undefined)?.[key], record);
  if (dayjs.isDayjs(value) && !maskDayjs) return value;
  if (isDate(value)) return KelNgDateService.getDateStatic(value);
  return value && typeof value === 'object' && Object.keys(value).length === 0 ? '' : value;
}
