import { isRecord } from '@core/is-record';

/** A field of a record whose type the bases do not know; nothing where there is no record. */
export function fieldOf(record: unknown, name: string | undefined): unknown {
  return isRecord(record) && name ? record[name] : undefined;
}
