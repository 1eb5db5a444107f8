// Where each view places the events of one day. The places are stored in the events themselves.
import type { CalendarEventType, KelNgCalendarEvent } from './calendar-event';

type Events = KelNgCalendarEvent[];
type Positioned = KelNgCalendarEvent &
  Required<Pick<KelNgCalendarEvent, 'weekViewTop' | 'duration' | 'durationBeforeEvent'>>;

/** Sorts in place, with all-day events first. */
export function sortByHour(events: Events): Events {
  const start = (event: KelNgCalendarEvent) => (event.isFullDay ? -1 : (event.startMinute ?? -1));
  return events.sort((a, b) => start(a) - start(b));
}

export function rankByType(events: Events, types: CalendarEventType[]): Events {
  if (!events.length) return events;
  const ranks = new Map(types.map(({ id }, rank) => [id, rank]));
  for (const event of events) {
    const rank = ranks.get(event.type);
    if (rank !== undefined) event.yearSort = event.weekFulldaySort = rank;
  }
  return events;
}

/**
 * Numbers a day's events by rank: on a crowded day, the month view shows only the first few. An
 * event of several days (a band) keeps its number from the `earlier` day, or takes the first free
 * one. Events of a single day come after all bands, so that no part of a band is left out for them.
 */
export function monthSlots(events: Events, earlier: Events): Events {
  events.sort((a, b) => b.nDays - a.nDays);
  const rankOfKey = new Map(earlier.map(({ key, monthSort }) => [key, monthSort]));
  const [bands, single] = [true, false].map((isBand) =>
    events.filter(({ isMultipleDays }) => isMultipleDays === isBand),
  );
  const taken = new Set<number>();
  for (const band of bands.filter(({ isFirstDay }) => !isFirstDay)) {
    const rank = rankOfKey.get(band.key);
    if (rank && !taken.has(rank)) taken.add((band.monthSort = rank));
    else rankOfKey.delete(band.key);
  }
  let free = 1;
  for (const band of bands.filter(({ key, isFirstDay }) => isFirstDay || !rankOfKey.has(key))) {
    while (taken.has(free)) free++;
    taken.add((band.monthSort = free));
  }
  const last = Math.max(0, ...taken);
  single.forEach((event, index) => (event.monthSort = last + 1 + index));
  return [...events].sort((a, b) => a.monthSort - b.monthSort);
}

/**
 * Places events in the week view, and sorts the list by top, in place. Events that start within
 * `threshold` pixels of each other share the width. One that starts during another is indented.
 */
export function weekColumns(events: Events, threshold: number): Events {
  events.sort((a, b) => (a.weekViewTop ?? -1) - (b.weekViewTop ?? -1));
  const positioned = events.filter(isPositioned);
  countNeighbours(positioned, threshold);
  indent(positioned);

  const runs = runsOf(positioned, (a, b) => b.weekViewTop - a.weekViewTop <= threshold);
  for (const run of runs) {
    // By the length of the run, and not by each event's own neighbours: otherwise the last event of
    // a long run would be placed outside its day.
    const width = 100 / run.length;
    run.forEach((event, column) => {
      event.weekWidth = `${width}%`;
      event.weekLeft = `${width * column}%`;
    });
  }
  return events;
}

/** Whether `other` starts while `event` is under way. */
export function startsInside(event: KelNgCalendarEvent, other: KelNgCalendarEvent): boolean {
  if (event.isFullDay || !isPositioned(event) || !isPositioned(other)) return false;
  const after = other.durationBeforeEvent - event.durationBeforeEvent;
  return after > 0 && after < event.duration;
}

/** Cuts a list wherever an item does not belong with the one before it. */
export function runsOf<T>(items: T[], belongs: (previous: T, item: T) => boolean): T[][] {
  const runs: T[][] = [];
  items.forEach((item, index) => {
    if (index && belongs(items[index - 1], item)) runs[runs.length - 1].push(item);
    else runs.push([item]);
  });
  return runs;
}

function isPositioned(event: KelNgCalendarEvent): event is Positioned {
  return event.weekViewTop !== undefined;
}

function countNeighbours(byTop: Positioned[], threshold: number): void {
  let [from, to] = [0, 0];
  for (const event of byTop) {
    while (byTop[from].weekViewTop < event.weekViewTop - threshold) from++;
    while (to < byTop.length && byTop[to].weekViewTop <= event.weekViewTop + threshold) to++;
    event.countSameHourEvent = to - from;
  }
}

// Events that start in the same minute get the same indent. Only the longest of them can indent
// later events.
function indent(byTop: Positioned[]): void {
  let underWay: Positioned[] = [];
  for (const together of runsOf(byTop, (a, b) => a.durationBeforeEvent === b.durationBeforeEvent)) {
    underWay = underWay.filter((event) => startsInside(event, together[0]));
    const offset = underWay.reduce(
      (own, { weekOffset }) => (!own || own >= weekOffset ? weekOffset + 1 : own),
      0,
    );
    for (const event of together) event.weekOffset = offset;
    const [longest] = together
      .filter(({ isFullDay }) => !isFullDay)
      .sort((a, b) => b.duration - a.duration);
    if (longest) underWay.push(longest);
  }
}
