/** A record model's own `clone()`; a shallow copy of a plain record. */
export function cloneOf<T>(record: T): T {
  return (record as { clone?(): T }).clone?.() ?? { ...record };
}
