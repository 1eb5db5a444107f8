import { asRows, type ServerRow } from '@core/http/read-reply';
import { isRecord } from '@core/is-record';
import { dayKey, dayOfKey } from '@framework/calendar/state/days';
import { partOf } from '@framework/values/employee-number';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { getEventDesc } from './consult-codes';
import { compactDay } from '../markings/server-day';

/**
 * The first record of one kind of event on a day, with the day's `others` of this kind. `nEvents`
 * counts only the others.
 */
export type DayEventEntry = ServerRow & { nEvents: number; others: ServerRow[] };

/** By day, as "YYYYMMDD". */
export type EntriesByDay = Partial<Record<string, DayEventEntry>>;

export interface EmployeeDayEvents {
  Name: string;
  photoUrl: string;
  /** By the key that the kind of event has in a reply, such as "Holidays". */
  groups: Partial<Record<string, EntriesByDay>>;
}

export interface Placing {
  codes: readonly string[];
  /** The first and the last visible day. Even a long record only gets entries between them. */
  period: readonly [first: string, last: string];
  /** Whether a record that ends at midnight also marks the day that begins then. */
  keepsMidnight?: boolean;
}

/** One employee's part of a reply. Its `groups` are computed when they are first used. */
export function placeEvents(employee: unknown, placing: Placing): EmployeeDayEvents {
  const [Name, photoUrl] = ['Name', 'photoUrl'].map((key) => asText(fieldOf(employee, key)));
  let groups: EmployeeDayEvents['groups'] | undefined;
  return {
    Name,
    photoUrl,
    get groups() {
      return (groups ??= groupsOf(employee, placing));
    },
  };
}

/** Skips records that it can't read, so that all other days still show their events. */
function groupsOf(employee: unknown, placing: Placing): EmployeeDayEvents['groups'] {
  const groups: EmployeeDayEvents['groups'] = {};
  for (const group of placing.codes.map(getEventDesc)) {
    const days: EntriesByDay = (groups[group] = {});
    for (const record of recordsOf(employee, group)) {
      for (const day of daysOf(record, placing)) {
        const entry = days[day];
        if (entry) entry.nEvents = entry.others.push(record);
        else days[day] = { ...record, nEvents: 0, others: [] };
      }
    }
  }
  return groups;
}

/** The schedule with the public holidays: the employee's own, or else the first in the reply. */
export function noWorkDaysIn(reply: ServerRow, employee: string): ServerRow {
  const schedules = [partOf(reply, employee), ...Object.values(reply)].map((one) =>
    fieldOf(one, 'Schedule'),
  );
  return schedules.filter(isRecord).find((days) => Object.keys(days).length) ?? {};
}

/** The names of the public holidays in a schedule, by day. */
export function publicHolidaysIn(schedule: ServerRow): Record<string, string> {
  const holidays = Object.entries(schedule)
    .filter(([, record]) => asText(fieldOf(record, 'Feriado')) === '8')
    .map(([day, record]) => [day, asText(fieldOf(record, 'Feriado_desc'))]);
  return Object.fromEntries(holidays);
}

/**
 * Whether a reply contains employees by number, or an empty list. Anything else must not look like
 * a week in which nobody is away.
 */
export function isReadable(reply: unknown): reply is ServerRow {
  return Array.isArray(reply) ? asRows(reply)?.length === 0 : isRecord(reply);
}

function recordsOf(employee: unknown, group: string): ServerRow[] {
  const records = fieldOf(employee, group);
  // The server sends a group for each state of availability, such as "DisponP", or all in "Dispon".
  const [, state] = /^Dispon(.)$/.exec(group) ?? [];
  if (state && !Object.keys(records || {}).length) {
    return recordsOf(employee, 'Dispon').filter(({ StatusRec }) => StatusRec === state);
  }
  return Object.entries(records && typeof records === 'object' ? records : {}).flatMap(
    ([key, record]: [string, unknown]): ServerRow[] => {
      if (!isRecord(record)) return [];
      if (group !== 'Schedule') return [record];
      // The records of a schedule contain no date: their key is the day.
      const day = key.replace(/^(\d{4})(\d\d)(\d\d)$/, '$1/$2/$3');
      return [{ ...record, DtStart: day, DtEnd: day }];
    },
  );
}

function daysOf(record: ServerRow, { period, keepsMidnight }: Placing): string[] {
  const [start, end] = [compactDay(record['DtStart']), compactDay(record['DtEnd'])];
  if (!start || !end) return [];
  const isOverAtMidnight = record['HourEnd'] === '00:00' && start < end && !keepsMidnight;
  const first = Math.max(dayOfKey(start), dayOfKey(period[0]));
  const last = Math.min(dayOfKey(end) - Number(isOverAtMidnight), dayOfKey(period[1]));
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, after) => dayKey(first + after));
}
