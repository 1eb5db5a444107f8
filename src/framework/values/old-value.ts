/** Stands for an old value that was empty. */
export const EMPTY_OLD_VALUE = 'Campo vazio';

/** Whether the old value is worth showing beside the current one. */
export function differsFromOld(current: unknown, old: unknown): boolean {
  // The comparison is loose: servers send the same number now as 5, now as "5".
  return !!old && old != current && (old !== EMPTY_OLD_VALUE || !!current);
}
