import type { Person } from '../../data/people';
import { perOrganisation, type Organisation } from '../../organisation';
import {
  addDays,
  asHours,
  dayNumber,
  daysBetween,
  hourNow,
  MINUTES_A_DAY,
  minutesBetween,
  minutesOf,
  slashed,
  today,
} from './days';
import { planOf, workDayFrom } from './schedules';
import { timeOf, type TimeRecord } from './time-records';

export interface Marking {
  id: string;
  /** The calendar day. After a night shift, the exit is on the day after the entry. */
  day: string;
  hour: string;
  /** Entry or exit. */
  type: 'E' | 'S';
  origin?: string;
}

/** Minutes from the start of a day. An end past midnight is above 1440. */
export type Span = [from: number, to: number];

const SAMPLE_DAYS = 62;
/** In minutes. If an entry is older than this, the person forgot to clock out. */
const LONGEST_STAY = 16 * 60;

const momentOf = ({ day, hour }: Pick<Marking, 'day' | 'hour'>) =>
  dayNumber(day) * MINUTES_A_DAY + minutesOf(hour);
const now = () => momentOf({ day: today(), hour: hourNow() });

const kept = perOrganisation(() => ({ lastId: 0, byPerson: new Map<Person, Marking[]>() }));

/** All of a person's clockings, the earliest first. To correct one, change the object itself. */
export function markingsOf(org: Organisation, person: Person): Marking[] {
  const { byPerson } = kept(org);
  // Created on first use, when all areas have added the records that the clockings must match.
  const markings = byPerson.get(person) ?? sampleMarkings(org, person);
  byPerson.set(person, markings);
  return markings.sort((a, b) => momentOf(a) - momentOf(b));
}

export const markingsOn = (org: Organisation, person: Person, day: string) =>
  markingsOf(org, person).filter((marking) => marking.day === day);

export function addMarking(org: Organisation, person: Person, marking: Omit<Marking, 'id'>) {
  const markings = markingsOf(org, person);
  const added = { ...marking, id: String(++kept(org).lastId) };
  markings.push(added);
  return added;
}

/** A clocking as replies send it. */
export const markingRow = ({ id, day, hour, type }: Marking) => ({
  ID: id,
  Data: slashed(day),
  Hour: hour,
  Type: type,
});

export function nextDirection(org: Organisation, person: Person): Marking['type'] {
  const moment = now();
  const last = markingsOf(org, person)
    .filter((marking) => momentOf(marking) <= moment)
    .at(-1);
  return last?.type === 'E' && moment - momentOf(last) <= LONGEST_STAY ? 'S' : 'E';
}

/** The worked periods of a day: from each entry to the next exit. Ignores entries without exit. */
export function workedSpans(org: Organisation, person: Person, day: string): Span[] {
  const markings = markingsOf(org, person);
  return markings.flatMap((entry, index): Span[] => {
    const exit = markings[index + 1];
    if (entry.day !== day || entry.type !== 'E' || exit?.type !== 'S') return [];
    const [from, length] = [minutesOf(entry.hour), momentOf(exit) - momentOf(entry)];
    return length <= LONGEST_STAY ? [[from, from + length]] : [];
  });
}

export const lengthOf = (spans: Span[]) => spans.reduce((sum, [from, to]) => sum + to - from, 0);

export const spanOf = (from: string, to: string): Span => [
  minutesOf(from),
  minutesOf(from) + minutesBetween(from, to),
];

function without(spans: Span[], away: TimeRecord[]): Span[] {
  return away.reduce((left, { hourStart, hourEnd }) => {
    if (!hourStart || !hourEnd) return [];
    const [start, end] = spanOf(hourStart, hourEnd);
    return left
      .flatMap(([from, to]): Span[] => [
        [from, Math.min(to, start)],
        [Math.max(from, end), to],
      ])
      .filter(([from, to]) => from < to);
  }, spans);
}

/** The day's schedule, less approved holidays, rest and absences that have a reason. */
export function plannedSpans(org: Organisation, person: Person, day: string): Span[] {
  const { isWorkDay, daily } = planOf(org, person, day);
  const { holidays, absences, rest } = timeOf(org);
  return without(isWorkDay ? daily.periods.map((period) => spanOf(...period)) : [], [
    ...holidays.approved(person, day, day),
    ...rest.approved(person, day, day),
    ...absences.approved(person, day, day).filter(({ toJustify }) => !toJustify),
  ]);
}

/** The work day on which `beatriz` forgot to clock out. */
export const dayWithoutExit = (org: Organisation, person: Person) =>
  person.login === 'beatriz' ? workDayFrom(org, person, today(), -2) : undefined;

/** When the person was at work: as planned, less every absence, plus the extra work. */
function presence(org: Organisation, person: Person, day: string): Span[] {
  const { absences, extraWork } = timeOf(org);
  const extra = extraWork.of(person, day, day).filter((one) => one.start === day && one.hourStart);
  const spans = [
    ...without(plannedSpans(org, person, day), absences.of(person, day, day)),
    ...extra.map(({ hourStart, hourEnd }) => spanOf(hourStart, hourEnd)),
  ].sort(([a], [b]) => a - b);

  const joined: Span[] = [];
  for (const [from, to] of spans) {
    const last = joined.at(-1);
    if (last && from <= last[1] + 20) last[1] = Math.max(last[1], to);
    else joined.push([from, to]);
  }
  return joined;
}

/**
 * Clockings of two months, each a few minutes off the planned hour. Servers that start on the same
 * day create the same ones.
 */
function sampleMarkings(org: Organisation, person: Person): Marking[] {
  const [last, moment, forgotten] = [today(), now(), dayWithoutExit(org, person)];
  return daysBetween(addDays(last, -SAMPLE_DAYS), last).flatMap((day) => {
    const minutes = presence(org, person, day).flat();
    if (day === forgotten) minutes.pop();
    return minutes
      .map((planned, index): Marking => {
        const chance = Math.abs(Math.sin(dayNumber(day) * 7 + person.id * 131 + index * 17)) * 1e4;
        const minute = Math.max(0, planned + (Math.floor(chance) % 13) - (index % 2 ? 4 : 7));
        return {
          id: String(++kept(org).lastId),
          day: addDays(day, Math.floor(minute / MINUTES_A_DAY)),
          hour: asHours(minute % MINUTES_A_DAY),
          type: index % 2 ? 'S' : 'E',
        };
      })
      .filter((marking) => momentOf(marking) < moment);
  });
}
