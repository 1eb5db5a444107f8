/** A read that goes out before its turn. Whoever awaits it later deals with its failure. */
export function askedEarly<T>(read: Promise<T>): Promise<T> {
  read.catch(() => {});
  return read;
}
