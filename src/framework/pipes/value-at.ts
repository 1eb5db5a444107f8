import dayjs from 'dayjs';
import { KelNgDateService } from '@framework/dates/date-service';
import { isDate } from '@framework/values/value-kinds';

/**
 * The value at a dotted path, ready to be shown: a date in the mask, "" for an object without
 * fields, nothing where a step is missing. `maskDayjs: false` leaves day.js values as they are.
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
