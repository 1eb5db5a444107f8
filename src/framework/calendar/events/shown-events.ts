import type { KelNgCalendarEvent } from '../state/calendar-event';

/** One day's part of an event, and whether it joins the parts of the day before and after. */
export interface BandPiece {
  event: KelNgCalendarEvent;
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
 * `row` contains the events of each day, one on each line. The parts of an event join only if they
 * are on the same line.
 */
export function bandsOf(row: KelNgCalendarEvent[][]): BandPiece[][] {
  const daysOf = (event: KelNgCalendarEvent, column: number, line: number): number =>
    isSameBand(event, row[column + 1]?.[line]) ? 1 + daysOf(event, column + 1, line) : 1;
  return row.map((lines, column) =>
    lines.map((event, line) => {
      const days = daysOf(event, column, line);
      const joinsBefore = isSameBand(event, row[column - 1]?.[line]);
      return { event, joinsBefore, joinsAfter: days > 1, days };
    }),
  );
}

export function inWeeks<T>(cells: T[]): T[][] {
  return Array.from({ length: cells.length / 7 }, (_, row) => cells.slice(row * 7, row * 7 + 7));
}

function isSameBand(event: KelNgCalendarEvent, other?: KelNgCalendarEvent): boolean {
  return (
    event.isMultipleDays &&
    !!other?.isMultipleDays &&
    other.key === event.key &&
    other.class === event.class
  );
}
