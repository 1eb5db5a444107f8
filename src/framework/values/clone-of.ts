/** Copies a record by its own `clone()`, or else makes a shallow copy of the same class. */
export function cloneOf<T>(record: T): T {
  const own = (record as { clone?(): T }).clone?.();
  return own ?? Object.assign(Object.create(Object.getPrototypeOf(record)), record);
}
