import type { Dayjs } from 'dayjs';
import { isRecord } from '@core/is-record';

/** Doesn't use `dayjs.isDayjs`, since importing that would add day.js to the first load. */
export function isDate(value: unknown): value is Date | Dayjs {
  return value instanceof Date || (isRecord(value) && !!value['$isDayjsObject']);
}

/** Whether the value is an object with fields, and not a list, a date or a file. */
export function isDataRecord(value: unknown): value is Record<string, unknown> {
  return isRecord(value) && !isDate(value) && !(value instanceof Blob);
}

/** Whether the value is `{}`, which records contain for a choice that was never made. */
export function isEmptyRecord(value: unknown): boolean {
  return isDataRecord(value) && Object.keys(value).length === 0;
}

/** Whether the key is that of a row's id, which a save needs even if the form has no such field. */
export function isIdKey(key: string): boolean {
  return key === 'id' || key === '_id';
}
