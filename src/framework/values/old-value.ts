/** What to show as the old value if that was empty. */
export const EMPTY_OLD_VALUE = 'Campo vazio';

/** Whether the old value is worth showing beside the current one. */
export function differsFromOld(current: unknown, old: unknown): boolean {
  // Compare with `!=`, since servers send both 5 and "5" for the same value.
  return !!old && old != current && (old !== EMPTY_OLD_VALUE || !!current);
}
