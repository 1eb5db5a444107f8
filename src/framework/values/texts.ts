/** A value as a text. Nothing and false are "", while 0 is a value. */
export const asText = (value: unknown): string => (value || value === 0 ? String(value) : '');

/** A value as a text in which neither case nor accents count. */
export const folded = (value: unknown): string =>
  asText(value).normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/**
 * The items whose text holds the search, or with `'startsWith'` begins with it, whatever case,
 * accents and blanks around it.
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
