import { valueAt } from '@framework/pipes/value-at';

/** Where the text of a field is read: one path, or several whose values are joined. */
export type ValuePath = string | readonly string[];

/** Nothing where the record, a step of the path or the value is missing. */
export function shownValue(record: unknown, path: ValuePath): unknown {
  if (typeof path === 'string') return record ? (valueAt(path, record) ?? undefined) : undefined;
  return path.map((part) => `${shownValue(record, part) ?? ''} `).join('');
}

/** By text. Two blank values are the same, and a record with fields is never the same as anything. */
export function isChanged(old: unknown, proposed: unknown): boolean {
  if (typeof old === 'object' || typeof proposed === 'object') return true;
  const [before, after] = [String(old ?? ''), String(proposed ?? '')];
  return before !== after && !!(before + after).trim();
}
