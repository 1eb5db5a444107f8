import dayjs, { type Dayjs } from 'dayjs';
import { ISO_MASK } from './date-formats';
import { atNoon, readInMask } from './read-date';

/** An earlier year is taken for a typing error. */
export const FIRST_YEAR = 1900;
/** How far ahead a year of two digits may lie. Beyond that it means one of the last century. */
const YEARS_AHEAD = 20;

/**
 * Reads a day as people type or paste it, such as "5/3/26", "050326" or "2026-03-05". Returns an
 * invalid date for any other text and, while the user is typing, for "5/3/20": it may become
 * "5/3/2026".
 */
export function readTypedDate(
  text: string,
  {
    mask,
    language = dayjs.locale(),
    isTyping = false,
  }: { mask: string; language?: string; isTyping?: boolean },
): Dayjs {
  const inMask = readInMask(withFullYear(text, mask, isTyping), mask, language);
  // A typed "2026-03-05" arrives as "20-26-03-05", since the field adds its mask's separators.
  const yearFirst = /^\d{4}\D/.test(text) ? text : text.replace(/\D/g, '');
  const inOther = () =>
    mask.includes('D') ? readInMask(yearFirst, ISO_MASK) : readInMask(text, 'MM-YYYY');
  const date = inMask.isValid() ? inMask : inOther();
  return date.year() >= FIRST_YEAR ? atNoon(date) : dayjs(NaN);
}

function withFullYear(text: string, mask: string, isTyping: boolean): string {
  const [, rest, year] = /^(\d{4}|.+[^\d].+[^\d])(\d\d)$/.exec(text) ?? [];
  // If the mask has the year first, either end of "26-03-05" could be the year.
  if (!year || !/^[DM].*YYYY$/.test(mask) || (isTyping && /19|20/.test(year))) return text;
  const latest = dayjs().year() + YEARS_AHEAD;
  return `${rest}${2000 + Number(year) > latest ? '19' : '20'}${year}`;
}
