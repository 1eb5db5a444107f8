import type { KelNgCalendarEvent } from '../state/calendar-event';

/** The events of one day, by line. */
type Lines = (KelNgCalendarEvent | undefined)[];

/** One day's part of an event, and whether it joins the parts of the day before and after. */
interface BandPiece {
  event: KelNgCalendarEvent;
  line: number;
  joinsBefore: boolean;
  joinsAfter: boolean;
  /** How many days of the row the event continues without a break, this one included. */
  days: number;
}

/** Whether this is the last day of an event that ended at 00:00, so before the day began. */
export function isOverBeforeItsDay(event: KelNgCalendarEvent): boolean {
  return event.lastDayCss() && event.endHourF === '00:00';
}

/**
 * Arranges the events of a row's days on lines. An event of several days stays on its line to the end
 * of the row, so there may be empty lines above it.
 */
export function bandsOf(row: KelNgCalendarEvent[][]): BandPiece[][] {
  const linesOf: Lines[] = [];
  for (const events of row) linesOf.push(onLines(events, linesOf.at(-1) ?? []));
  const daysOf = (event: KelNgCalendarEvent, column: number, line: number): number =>
    isSameBand(event, linesOf[column + 1]?.[line]) ? 1 + daysOf(event, column + 1, line) : 1;
  return linesOf.map((lines, column) =>
    lines.flatMap((event, line) => {
      if (!event) return [];
      const days = daysOf(event, column, line);
      const joinsBefore = isSameBand(event, linesOf[column - 1]?.[line]);
      return { event, line, joinsBefore, joinsAfter: days > 1, days };
    }),
  );
}

/**
 * Keeps the events that continue from the day `before` on their lines, and puts the others on the
 * first free lines.
 */
function onLines(events: KelNgCalendarEvent[], before: Lines): Lines {
  const lines = before.map((last) => last && events.find((event) => isSameBand(event, last)));
  for (const event of events.filter((one) => !lines.includes(one))) {
    const free = lines.indexOf(undefined);
    lines[free < 0 ? lines.length : free] = event;
  }
  return lines;
}

export function inWeeks<T>(cells: T[]): T[][] {
  return Array.from({ length: cells.length / 7 }, (_, row) => cells.slice(row * 7, row * 7 + 7));
}

export function isSameBand(event: KelNgCalendarEvent, other?: KelNgCalendarEvent): boolean {
  return (
    event.isMultipleDays &&
    !!other?.isMultipleDays &&
    other.key === event.key &&
    other.class === event.class
  );
}
