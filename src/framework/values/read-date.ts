import dayjs, { type Dayjs } from 'dayjs';
import portuguese from 'dayjs/locale/pt';
import customParseFormat from 'dayjs/plugin/customParseFormat';
import localizedFormat from 'dayjs/plugin/localizedFormat';
import { isDate } from './value-kinds';
import { dateMask, ISO_MASK } from './date-formats';

dayjs.extend(customParseFormat);
dayjs.extend(localizedFormat);
dayjs.locale(portuguese, undefined, true);

const PARTS = /\d+|\p{L}+/gu;
const TOKENS = /Y+|M+|D+|H+|m+|s+/g;
const PLAIN_ISO = /^(\d{4})-(\d\d)-(\d\d)$/;
const PLAIN_DAY_FIRST = /^(\d\d)[-/](\d\d)[-/](\d{4})$/;
const ISO_MOMENT = /^(\d{4}[-/]\d\d[-/]\d\d)[T ]\d\d:\d\d(:\d\d(\.\d+)?)?(Z|[+-]\d\d:?\d\d)?$/;

/**
 * Reads a date. Use this for dates from the server or from code. Takes a date object, a number of
 * milliseconds since 1970, or a text in `mask`, in the installation's mask (also with a time) or
 * with the year first. Returns an invalid date for anything else.
 */
export function readDate(value: unknown, mask = dateMask()): Dayjs {
  if (isDate(value) || typeof value === 'number') return dayjs(value);
  if (typeof value !== 'string') return dayjs(NaN);
  const text = value.trim();
  const usual = dateMask();
  const plain = mask === usual && readPlainDay(text, mask);
  if (plain) return dayjs(plain);
  const masks = [mask, usual, ISO_MASK, 'YYYY-MM', `${usual} HH:mm`, `${usual} HH:mm:ss`];
  for (const candidate of new Set(masks)) {
    const date = readInMask(text, candidate);
    if (date.isValid()) return date;
  }
  // Ignore midnight as a time: where the clocks change at that hour, it may not exist.
  const [dayAlone, midnight] = text.split(/ (?=00:00(?::00)?$)/);
  if (midnight) return readDate(dayAlone, mask);
  const day = ISO_MOMENT.exec(text)?.[1];
  return dayjs(day && readInMask(day, ISO_MASK).isValid() ? text : NaN);
}

/** Reads the two most common formats, ten times faster than strict parsing: lists may be long. */
function readPlainDay(text: string, mask: string): Date | undefined {
  const isDayFirst = mask === 'DD-MM-YYYY' || mask === 'DD/MM/YYYY';
  if (!isDayFirst && mask !== ISO_MASK) return undefined;
  const parts =
    PLAIN_ISO.exec(text)?.slice(1) ??
    (isDayFirst && PLAIN_DAY_FIRST.exec(text)?.slice(1).reverse());
  if (!parts) return undefined;
  const [year, month, day] = parts.map(Number);
  const date = new Date(year, month - 1, day);
  return date.getMonth() === month - 1 && date.getFullYear() === year ? date : undefined;
}

/**
 * A day as forms and records store it: at noon, so that it stays the same day when the device's
 * time zone changes. Midnight would become the day before in a time zone further west.
 */
export function atNoon(date: Dayjs): Dayjs {
  return date.startOf('day').hour(12);
}

/** Ignores missing zeros, other separators and the case of month names. Rejects 31 February. */
export function readInMask(text: string, mask: string, language = dayjs.locale()): Dayjs {
  const tokens: string[] = mask.match(TOKENS) ?? [];
  const parts: string[] = text.match(PARTS) ?? [];
  if (parts.length !== tokens.length) return dayjs(text, tokens.join(''), language, true);

  const filled = parts.map((part, index) => {
    const token = tokens[index];
    if (token.startsWith('MMM')) return monthName(part, token, language);
    return token.startsWith('Y') ? part : part.replace(/^0(?=\d)/, '').padStart(token.length, '0');
  });
  return dayjs(filled.join(' '), tokens.join(' '), language, true);
}

export function monthNames(token: string, language: string): string[] {
  return Array.from({ length: 12 }, (_, month) =>
    dayjs(new Date(2001, month)).locale(language).format(token),
  );
}

/** The month as `language` spells it. Also reads English names, since servers may send those. */
function monthName(typed: string, token: string, language: string): string {
  const names = monthNames(token, language);
  const index = [...names, ...monthNames(token, 'en')].findIndex(
    (name) => name.toLowerCase() === typed.toLowerCase(),
  );
  return names[index % 12] ?? typed;
}
