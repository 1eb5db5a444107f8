import type { Person } from '../../data/people';
import type { Organisation } from '../../organisation';
import { workDays } from './schedules';
import { timeOf, type Holiday, type TimeRecord } from './time-records';

/** Work days for each calendar year. */
export const HOLIDAY_ENTITLEMENT = 22;

/** The days of this holiday that later swaps and absences took: the approved, or the waiting too. */
export function replacedDays(org: Organisation, person: Person, holiday: Holiday, waiting = false) {
  const { holidays, absences } = timeOf(org);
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

/** The approved days of holiday that no swap or absence has asked for. */
export const movableDays = (org: Organisation, person: Person) =>
  timeOf(org)
    .holidays.approved(person)
    .flatMap((holiday) => daysOfHoliday(org, person, holiday, true));

/** A swap that waits counts with its new day only. A day that an absence took stays spent. */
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
