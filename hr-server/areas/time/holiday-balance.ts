import type { Person } from '../../data/people';
import type { Organisation } from '../../organisation';
import { workDays } from './schedules';
import { timeOf, type Holiday } from './time-records';

/** Work days for each calendar year. */
export const HOLIDAY_ENTITLEMENT = 22;

/** The days of this holiday that later swaps have given up: the approved ones, or the waiting too. */
export function replacedDays(org: Organisation, person: Person, holiday: Holiday, waiting = false) {
  return timeOf(org)
    .holidays.of(person)
    .filter(({ id, status }) => Number(id) > Number(holiday.id) && (waiting || status === 'APR'))
    .flatMap(({ replaces = [] }) => replaces)
    .filter((day) => holiday.start <= day && day <= holiday.end);
}

/** The work days that a holiday still takes. */
export function daysOfHoliday(
  org: Organisation,
  person: Person,
  holiday: Holiday,
  waiting = false,
) {
  const replaced = replacedDays(org, person, holiday, waiting);
  return workDays(org, person, holiday.start, holiday.end).filter((day) => !replaced.includes(day));
}

/** A swap that waits counts with its new day, and no longer with the old one. */
export function holidayBalance(org: Organisation, person: Person, year: string) {
  const holidays = timeOf(org).holidays.of(person, `${year}-01-01`, `${year}-12-31`);
  const daysOf = (status: string) =>
    holidays
      .filter((holiday) => holiday.status === status)
      .flatMap((holiday) => daysOfHoliday(org, person, holiday, true))
      .filter((day) => day.startsWith(year));
  const [approved, pending] = [daysOf('APR'), daysOf('PEN')];
  return { approved, pending, remaining: HOLIDAY_ENTITLEMENT - approved.length - pending.length };
}
