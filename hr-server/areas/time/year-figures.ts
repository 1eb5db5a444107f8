import type { Person } from '../../data/people';
import type { Organisation } from '../../organisation';
import { asHours, daysBetween, minutesBetween, today } from './days';
import { HOLIDAY_ENTITLEMENT, holidayBalance } from './holiday-balance';
import { planOf, workDays } from './schedules';
import { timeOf, type TimeRecord } from './time-records';

/** The absence code under which hours of the hour bank are spent. */
export const FROM_HOUR_BANK = '35';

export const sumOf = <T>(items: T[], amount: (item: T) => number) =>
  items.reduce((sum, item) => sum + amount(item), 0);

/** The length of a record. For whole days, that is the planned working time. */
export function minutesOfRecord(org: Organisation, person: Person, record: TimeRecord): number {
  const days = daysBetween(record.start, record.end);
  if (record.hourStart) return minutesBetween(record.hourStart, record.hourEnd);
  return sumOf(days, (day) => planOf(org, person, day).minutes);
}

export function yearFigures(org: Organisation, person: Person, year: string) {
  const [first, last] = [`${year}-01-01`, `${year}-12-31`];
  const time = timeOf(org);
  const hours = (records: TimeRecord[]) => ({
    Hours: asHours(sumOf(records, (record) => minutesOfRecord(org, person, record))),
    Ocurrences: String(records.length),
  });
  const { approved, pending } = holidayBalance(org, person, year);
  const used = approved.filter((day) => day <= today()).length;
  const absences = time.absences.approved(person, first, last);
  const daysAway = (daysOf: (start: string, end: string) => string[]) =>
    absences
      .filter(({ hourStart }) => !hourStart)
      .flatMap(({ start, end }) => daysOf(start, end))
      .filter((day) => day.startsWith(year)).length;
  return {
    Holidays: {
      RemainingDays: String(HOLIDAY_ENTITLEMENT - used),
      UsedDays: String(used),
      Aproved: String(approved.length - used),
      Pending: String(pending.length),
    },
    Absents: {
      Workdays: String(daysAway((start, end) => workDays(org, person, start, end))),
      CalendarDays: String(daysAway(daysBetween)),
      ...hours(absences.filter(({ hourStart }) => hourStart)),
    },
    Extrawork: hours(
      time.extraWork.approved(person, first, last).filter(({ type }) => type === 'T'),
    ),
  };
}

export function hourBank(org: Organisation, person: Person, until: string) {
  const { extraWork, absences } = timeOf(org);
  const length = (record: TimeRecord) => minutesOfRecord(org, person, record);
  const saved = extraWork.approved(person, '0000', until).filter(({ type }) => type === 'B');
  const spent = absences
    .approved(person, '0000', until)
    .filter(({ code }) => code === FROM_HOUR_BANK);
  const [credit, debit] = [sumOf(saved, length), sumOf(spent, length)];
  return { DEBITO: asHours(debit), CREDITO: asHours(credit), SALDO: asHours(credit - debit) };
}
