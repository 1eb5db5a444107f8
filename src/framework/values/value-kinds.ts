import type { Dayjs } from 'dayjs';
import { isRecord } from '@core/is-record';

/** Reads the mark that `dayjs.isDayjs` reads: importing that would put day.js into the first load. */
export function isDate(value: unknown): value is Date | Dayjs {
  return value instanceof Date || (isRecord(value) && !!value['$isDayjsObject']);
}

/** An object that stands for its fields: no list, no date and no file. */
export function isDataRecord(value: unknown): value is Record<string, unknown> {
  return isRecord(value) && !isDate(value) && !(value instanceof Blob);
}

/** What a record holds for a choice that was never made. */
export function isEmptyRecord(value: unknown): boolean {
  return isDataRecord(value) && Object.keys(value).length === 0;
}

/** The keys that name a row, and belong to it whether or not they are fields. */
export function isIdKey(key: string): boolean {
  return key === 'id' || key === '_id';
}
