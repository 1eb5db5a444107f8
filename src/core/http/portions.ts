/** Servers and proxies mostly allow 8 kB for an address with its headers. */
const ROOM = 6000;

/** The query of one item of a parameter that is a list. */
export const listed = (name: string) => (value: string) => `${name}=${encodeURIComponent(value)}`;

/** For a list whose first parts were accepted, and whose next one was not. */
export const PARTLY_DONE = {
  pt: (done: number, all: number) => `Feito para ${done} de ${all}.`,
  en: (done: number, all: number) => `Done for ${done} of ${all}.`,
};

/**
 * Cuts a list that goes into addresses into parts that fit, in its order. `queryOf` gives what one
 * item adds, and `rest` is the query without any. There is always one part, and it may be empty.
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
