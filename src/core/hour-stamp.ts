/** The address with this hour in its query, so that a browser keeps the file for an hour at most. */
export function withHourStamp(address: string): string {
  return `${address}?cache_burst=${new Date().toISOString().split(':')[0]}`;
}
