import type { Person } from '../../data/people';
import type { Organisation } from '../../organisation';
import { workDays } from './schedules';
import { timeOf, type Holiday, type TimeRecord } from './time-records';

/** The days of holiday in a calendar year, counted in work days. */
export const HOLIDAY_ENTITLEMENT = 22;

/** Days of a holiday that were swapped or used for an absence. `waiting` adds pending requests. */
export function replacedDays(org: Organisation, person: Person, holiday: Holiday, waiting = false) {
  const { holidays, absences } = timeOf(org);
  // A request older than this holiday was about an earlier holiday on the same day.
  const counts = ({ id, status }: TimeRecord) =>
    Number(id) > Number(holiday.id) && (waiting || status === 'APR');
  return [
    ...holidays
      .of(person)
      .filter(counts)
      .flatMap(({ replaces = [] }) => replaces),
    ...absences
      .of(person)
      .filter(counts)
      .flatMap(({ holidayDays = [] }) => holidayDays),
  ].filter((day) => holiday.start <= day && day <= holiday.end);
}

/** The work days of a holiday, without those in `replacedDays`. */
export function daysOfHoliday(
  org: Organisation,
  person: Person,
  holiday: Holiday,
  waiting = false,
) {
  const replaced = replacedDays(org, person, holiday, waiting);
  return workDays(org, person, holiday.start, holiday.end).filter((day) => !replaced.includes(day));
}

/** Approved days of holiday that can be swapped: no swap or absence uses them, or asks to. */
export const movableDays = (org: Organisation, person: Person) =>
  timeOf(org)
    .holidays.approved(person)
    .flatMap((holiday) => daysOfHoliday(org, person, holiday, true));

/** Of a pending swap, only the new day counts. A day that was used for an absence stays spent. */
export function holidayBalance(org: Organisation, person: Person, year: string) {
  const holidays = timeOf(org).holidays.of(person, `${year}-01-01`, `${year}-12-31`);
  const daysOf = (status: string) =>
    holidays
      .filter((holiday) => holiday.status === status)
      .flatMap((holiday) => daysOfHoliday(org, person, holiday, true))
      .filter((day) => day.startsWith(year));
  const [approved, pending] = [daysOf('APR'), daysOf('PEN')];
  const spent = timeOf(org)
    .absences.of(person)
    .flatMap(({ holidayDays = [] }) => holidayDays)
    .filter((day) => day.startsWith(year));
  const remaining = HOLIDAY_ENTITLEMENT - approved.length - pending.length - spent.length;
  return { approved, pending, remaining };
}
