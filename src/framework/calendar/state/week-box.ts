// In the week view, a day's column starts with the grid's first hour, such as 08:00. The hours from
// midnight until then are at the bottom.
import type { KelNgCalendarEvent } from './calendar-event';
import { MINUTES_A_DAY } from './days';

/** In minutes from the top of the column, or in pixels. */
export interface WeekBox {
  top: number;
  height: number;
}

type Timed = Pick<
  KelNgCalendarEvent,
  'startMinute' | 'endMinute' | 'isMultipleDays' | 'isFirstDay' | 'isLastDay'
>;

/** In pixels: enough for one line of text, and for a click or tap. */
const LOWEST_BOX = 24;

export const desktopPixels = (minutes: number) => (minutes / 60) * 40;
export const phonePixels = (minutes: number) => (minutes / 30) * 17.5;

export function minutesFromTop(minute: number, gridStart: number): number {
  return (minute - gridStart + MINUTES_A_DAY) % MINUTES_A_DAY;
}

/** An event's place in its day's column, in minutes. Undefined without a start or an end hour. */
export function weekBox(event: Timed, gridStart: number): WeekBox | undefined {
  let { startMinute: start, endMinute: end } = event;
  if (start === undefined || end === undefined) return undefined;

  // If the start and end hours are equal, an event of two days lasts 24 hours. An event of one day
  // has no duration, except from midnight to midnight.
  if (end < start || end === 0 || (event.isMultipleDays && end === start)) {
    if (!event.isMultipleDays) end += MINUTES_A_DAY;
    else if (event.isFirstDay) end = MINUTES_A_DAY;
    else if (event.isLastDay) start = 0;
    else return { top: 0, height: MINUTES_A_DAY };
  }
  if (start < gridStart && end > gridStart) start = gridStart;
  const top = minutesFromTop(start, gridStart);
  return { top, height: Math.min(end - start, MINUTES_A_DAY - top) };
}

export function desktopBox({ top, height }: WeekBox): WeekBox {
  return readable(desktopPixels(top), desktopPixels(height), desktopPixels(MINUTES_A_DAY));
}

export function phoneBox({ top, height }: WeekBox): WeekBox {
  return readable(phonePixels(top) - 0.5, phonePixels(height) - 0.5, phonePixels(MINUTES_A_DAY));
}

function readable(top: number, height: number, column: number): WeekBox {
  return { top: Math.min(top, column - LOWEST_BOX), height: Math.max(height, LOWEST_BOX) };
}
