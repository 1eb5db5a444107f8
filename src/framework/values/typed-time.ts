import { TIME_MASK } from './date-formats';
import { asText } from './texts';

const WRITTEN = /^(\d\d??)\s*[:.,h]?\s*(\d\d)?\s*(?::00|m|min)?$/i;
/**
 * "7,25" may be a share of the hour or its minutes, "130" may lack a digit of "13:00", and "15 min" has
 * no hour.
 */
const UNCLEAR = /[.,](25|50)$|^([01]\d|2[0-4])\d$|^\d+\W*m/i;
const DAY = 24 * 60;

/** A time of day as people write it ("930", "9h15", "7,5"), as "HH:mm". Nothing where it could be another. */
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

/** That the text is no time, as a control's error. Its message tells how to write one. */
export const timeError = (text: unknown) => ({
  pattern: { requiredPattern: '^([01][0-9]|2[0-3]):[0-5][0-9]$', actualValue: text },
});

/** Of a time field's value, which is no more than a text while the hour is being typed. */
export function wholeHour(value: unknown): string {
  const hour = asText(value);
  return hour.length === TIME_MASK.length ? hour : '';
}
