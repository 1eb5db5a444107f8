import { KelNgDateService } from '@framework/dates/date-service';

const YEAR_FIRST = /^\d{4}([-/])\d\d\1\d\d$/;

/**
 * Formats a request's day, which has the year first, in the installation's date format. Other
 * values are returned unchanged.
 */
export function shownDay(value: unknown): unknown {
  if (typeof value !== 'string' || !YEAR_FIRST.test(value)) return value;
  return KelNgDateService.getDateStr(value.replaceAll('/', '-'));
}
