import { storedDate } from '../../params';
import { refuse, type Call } from '../../route';

// Days are stored as "2026-03-14" and hours as "08:30", so both compare as texts.

const DAY_MS = 86_400_000;

export const MINUTES_A_DAY = 1440;

/** Days since 1970. Counted in UTC, where every day has 24 hours. */
export const dayNumber = (day: string) => Date.parse(day) / DAY_MS;

export const addDays = (day: string, days: number) =>
  new Date((dayNumber(day) + days) * DAY_MS).toISOString().slice(0, 10);

/** Both ends included. Empty if `last` is before `first`. */
export function daysBetween(first: string, last: string): string[] {
  const length = Math.max(0, dayNumber(last) - dayNumber(first) + 1);
  return Array.from({ length }, (_, index) => addDays(first, index));
}

/** Monday is 0, Sunday 6. */
export const weekday = (day: string) => (new Date(day).getUTCDay() + 6) % 7;

export const today = () => new Date().toLocaleDateString('sv');

export const hourNow = () => new Date().toTimeString().slice(0, 5);

/** "2026/03/14", as most replies write a day. */
export const slashed = (day: string) => day.replaceAll('-', '/');

/** "20260314", for most replies that have days as keys. */
export const compact = (day: string) => day.replaceAll('-', '');

/** Reads a day such as "20260314", "2026-03-14" or "14/03/2026". Refuses what isn't a day. */
export function readDay(call: Call, text: string): string {
  const day = storedDate(call, text.replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3'));
  if (!Number.isNaN(dayNumber(day)) && addDays(day, 0) === day) return day;
  throw refuse(call, `A data ${text} não é válida.`, `The date ${text} is not valid.`);
}

export const dayParam = (call: Call, name: string) => readDay(call, call.param(name));

/** Refuses anything but a complete "HH:mm". */
export function readHour(call: Call, text: string): string {
  if (/^([01]\d|2[0-3]):[0-5]\d$/.test(text)) return text;
  throw refuse(call, `A hora ${text} não é válida.`, `The time ${text} is not valid.`);
}

export const minutesOf = (hour: string) => Number(hour.slice(0, -3)) * 60 + Number(hour.slice(-2));

/** An end before the start lies on the next day. */
export const minutesBetween = (from: string, to: string) =>
  (minutesOf(to) - minutesOf(from) + MINUTES_A_DAY) % MINUTES_A_DAY;

/** Such as "07:20", "-00:40" or "120:00". */
export function asHours(minutes: number): string {
  const parts = [Math.floor(Math.abs(minutes) / 60), Math.abs(minutes) % 60];
  return (minutes < 0 ? '-' : '') + parts.map((part) => String(part).padStart(2, '0')).join(':');
}

/** Such as "7,33". */
export const asDecimalHours = (minutes: number) =>
  String(Number((minutes / 60).toFixed(2))).replace('.', ',');
