/** Converts a value to text. `undefined`, `null` and `false` become "", and 0 becomes "0". */
export const asText = (value: unknown): string => (value || value === 0 ? String(value) : '');

/** Converts a value to lower case without accents, to compare it with others. */
export const folded = (value: unknown): string =>
  asText(value).normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/**
 * The items whose text contains the search text or, with `'startsWith'`, begins with it. Ignores
 * case, accents, and spaces around the search text.
 */
export function filterByText<T>(
  items: readonly T[],
  search: unknown,
  textOf: (item: T) => unknown,
  match: 'includes' | 'startsWith' = 'includes',
): T[] {
  const wanted = folded(search).trim();
  return items.filter((item) => folded(textOf(item))[match](wanted));
}
