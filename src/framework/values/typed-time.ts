import { TIME_MASK } from './date-formats';
import { asText } from './texts';

const WRITTEN = /^(\d\d??)\s*[:.,h]?\s*(\d\d)?\s*(?::00|m|min)?$/i;
/**
 * Texts that could mean different times: "7,25" may be 7:15 or 7:25, and "130" may be 1:30 or an
 * unfinished 13:00. Also "15 min", which has no hour.
 */
const UNCLEAR = /[.,](25|50)$|^([01]\d|2[0-4])\d$|^\d+\W*m/i;
const DAY = 24 * 60;

/**
 * Reads a time of day as people type it, such as "930", "9h15" or "7,5". Returns it as "HH:mm", or
 * `undefined` if it's no time or could mean another one.
 */
export function readTypedTime(text: string): string | undefined {
  const written = text
    .trim()
    .replace(/\s*h$/i, '')
    .replace(/[.,]5$/, ':30');
  const [, hour, minute = '00'] = WRITTEN.exec(written) ?? [];
  if (!hour || UNCLEAR.test(written)) return undefined;
  if (Number(minute) > 59 || Number(hour) * 60 + Number(minute) > DAY) return undefined;
  return `${hour.padStart(2, '0')}:${minute}`;
}

/** The control's error for a text that is no time. Its message says how to write one. */
export const timeError = (text: unknown) => ({
  pattern: { requiredPattern: '^([01][0-9]|2[0-3]):[0-5][0-9]$', actualValue: text },
});

/** A time field's value, or "" if it's a text that isn't complete yet, such as "17:3". */
export function timeIfComplete(value: unknown): string {
  const hour = asText(value);
  return hour.length === TIME_MASK.length ? hour : '';
}
