/** The longest query. Most servers and proxies allow 8 kB for the URL and the headers together. */
const ROOM = 6000;

/** The `queryOf` argument of `portionsOf`, for items that are sent as `name=item`. */
export const listed = (name: string) => (value: string) => `${name}=${encodeURIComponent(value)}`;

/** The message if the server accepts the first parts of a list, but not the next one. */
export const PARTLY_DONE = {
  pt: (done: number, all: number) => `Feito para ${done} de ${all}.`,
  en: (done: number, all: number) => `Done for ${done} of ${all}.`,
};

/**
 * Splits a list that is sent in a URL into parts that each fit into one. `queryOf` returns the
 * query of one item, and `rest` is the query without any. An empty list gives one empty part.
 */
export function portionsOf<T>(items: readonly T[], queryOf: (item: T) => string, rest = ''): T[][] {
  let portion: T[] = [];
  let taken = rest.length;
  const portions = [portion];
  for (const item of items) {
    const length = queryOf(item).length + 1;
    if (portion.length && taken + length > ROOM) {
      portions.push((portion = []));
      taken = rest.length;
    }
    portion.push(item);
    taken += length;
  }
  return portions;
}
