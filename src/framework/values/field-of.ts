import { isRecord } from '@core/is-record';

/** A field of a record whose type isn't known, or `undefined` if the value is no record. */
export function fieldOf(record: unknown, name: string | undefined): unknown {
  return isRecord(record) && name ? record[name] : undefined;
}
