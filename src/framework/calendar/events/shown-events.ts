import type { KelNgCalendarEvent } from '../state/calendar-event';

/** An event on a line of a day, and whether its band comes from the day before and goes on to the next. */
export interface BandPiece {
  event: KelNgCalendarEvent;
  joinsBefore: boolean;
  joinsAfter: boolean;
  /** How many days the band goes on from here, this one included. */
  days: number;
}

/** The last of several days has nothing of an event that ends at midnight. */
export function isOverBeforeItsDay(event: KelNgCalendarEvent): boolean {
  return event.lastDayCss() && event.endHourF === '00:00';
}

/** The lines of each day of one row. A band is whole only where it stays on its line. */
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
