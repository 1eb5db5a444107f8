/** A record's own `clone()`; without one a shallow copy, which keeps the methods of its model. */
export function cloneOf<T>(record: T): T {
  const own = (record as { clone?(): T }).clone?.();
  return own ?? Object.assign(Object.create(Object.getPrototypeOf(record)), record);
}
