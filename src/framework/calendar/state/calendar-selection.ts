import type { CalendarDayCell } from './day-cells';
import { dayOf } from './days';
import { runsOf } from './layouts';

/** The value of a cell that can be selected: a day, or an hour ("HH:mm") of a day. */
export interface CalendarSelectionItem {
  day: CalendarDayCell;
  hour?: string;
  /** In the year view: the month under which the cell shows. */
  month?: number;
}

export type CalendarSelection = [first: CalendarSelectionItem, last: CalendarSelectionItem][];

/** Groups the items into ranges: consecutive days, or the selected hours of each single day. */
export function selectionRanges(items: readonly CalendarSelectionItem[]): CalendarSelection {
  const between = (a: CalendarSelectionItem, b: CalendarSelectionItem) =>
    dayOf(b.day.date) - dayOf(a.day.date);
  const byDay = [...items].sort((a, b) => between(b, a));
  return runsOf(byDay, (a, b) => between(a, b) <= (a.hour ? 0 : 1)).map((run) => {
    const items = run[0].hour ? beginAfterLongestGap(run) : run;
    return [items[0], items[items.length - 1]];
  });
}

/**
 * Puts a day's selected hours in order, beginning after the longest gap. The week view's first row
 * is 08:00 and its last is 07:00, so a selection of these two hours would otherwise begin at 08:00.
 */
function beginAfterLongestGap(items: CalendarSelectionItem[]): CalendarSelectionItem[] {
  const hours = items.map(({ hour = '' }) => parseInt(hour));
  const gaps = hours.map((hour, index) => (hour - (hours.at(index - 1) ?? hour) + 24) % 24);
  const start = gaps.indexOf(Math.max(...gaps));
  return [...items.slice(start), ...items.slice(0, start)];
}
