import { valueAt } from '@framework/pipes/value-at';

/** Where the text of a field is read: one path, or several whose values are joined. */
export type ValuePath = string | readonly string[];

/** The value at `path`, or `undefined` if it's missing. Several paths always give a text. */
export function shownValue(record: unknown, path: ValuePath): unknown {
  if (typeof path === 'string') return record ? (valueAt(path, record) ?? undefined) : undefined;
  return path.map((part) => `${shownValue(record, part) ?? ''} `).join('');
}

/**
 * Compares the values as texts. Two blank values are equal, and objects always count as changed.
 */
export function isChanged(old: unknown, proposed: unknown): boolean {
  if (typeof old === 'object' || typeof proposed === 'object') return true;
  const [before, after] = [String(old ?? ''), String(proposed ?? '')];
  return before !== after && !!(before + after).trim();
}
