/** For a read that's awaited later: until then, a failure isn't reported as unhandled. */
export function askedEarly<T>(read: Promise<T>): Promise<T> {
  read.catch(() => {});
  return read;
}
