import { KelNgDateService } from '@framework/dates/date-service';

const YEAR_FIRST = /^\d{4}([-/])\d\d\1\d\d$/;

/** A day as the rest of the client shows it. Requests come with theirs year first; other values stay. */
export function shownDay(value: unknown): unknown {
  if (typeof value !== 'string' || !YEAR_FIRST.test(value)) return value;
  return KelNgDateService.getDateStr(value.replaceAll('/', '-'));
}
