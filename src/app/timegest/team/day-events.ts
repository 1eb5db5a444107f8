import { asRows, type ServerRow } from '@core/http/read-reply';
import { isRecord } from '@core/is-record';
import { dayKey, dayOfKey } from '@framework/calendar/state/days';
import { partOf } from '@framework/values/employee-number';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { getEventDesc } from './consult-codes';
import { compactDay } from '../markings/server-day';

/** The first record of a group on a day, with the further ones of that day. */
export type DayEventEntry = ServerRow & { nEvents: number; others: ServerRow[] };

/** By "YYYYMMDD". */
export type EntriesByDay = Partial<Record<string, DayEventEntry>>;

export interface EmployeeDayEvents {
  Name: string;
  photoUrl: string;
  /** By group key. */
  groups: Partial<Record<string, EntriesByDay>>;
}

export interface Placing {
  codes: readonly string[];
  /** The first and the last day shown. A record is spread over these alone, however long it is. */
  period: readonly [first: string, last: string];
  /** A record that ends at midnight marks that day too. */
  keepsMidnight?: boolean;
}

/** One employee's part of a reply. Its days are worked out when they are first asked for. */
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

/** What can't be read costs only its own days. */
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

/** The schedule that tells the public holidays: that employee's, else the first in the reply. */
export function noWorkDaysIn(reply: ServerRow, employee: string): ServerRow {
  const schedules = [partOf(reply, employee), ...Object.values(reply)].map((one) =>
    fieldOf(one, 'Schedule'),
  );
  return schedules.filter(isRecord).find((days) => Object.keys(days).length) ?? {};
}

/** The names of the public holidays in such a schedule, by day. */
export function publicHolidaysIn(schedule: ServerRow): Record<string, string> {
  const holidays = Object.entries(schedule)
    .filter(([, record]) => asText(fieldOf(record, 'Feriado')) === '8')
    .map(([day, record]) => [day, asText(fieldOf(record, 'Feriado_desc'))]);
  return Object.fromEntries(holidays);
}

/** People by number, or nobody. Anything else must not be drawn as a week in which nobody is away. */
export function isReadable(reply: unknown): reply is ServerRow {
  return Array.isArray(reply) ? asRows(reply)?.length === 0 : isRecord(reply);
}

function recordsOf(employee: unknown, group: string): ServerRow[] {
  const records = fieldOf(employee, group);
  // Planning has a type for each state of availability, but may get them all in one group.
  const [, state] = /^Dispon(.)$/.exec(group) ?? [];
  if (state && !Object.keys(records || {}).length) {
    return recordsOf(employee, 'Dispon').filter(({ StatusRec }) => StatusRec === state);
  }
  return Object.entries(records && typeof records === 'object' ? records : {}).flatMap(
    ([key, record]: [string, unknown]): ServerRow[] => {
      if (!isRecord(record)) return [];
      if (group !== 'Schedule') return [record];
      // A schedule's day is its key.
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
