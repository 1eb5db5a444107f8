/** Adds the current hour to the URL, so that browsers cache the file for an hour at most. */
export function withHourStamp(address: string): string {
  return `${address}?cache_burst=${new Date().toISOString().split(':')[0]}`;
}
