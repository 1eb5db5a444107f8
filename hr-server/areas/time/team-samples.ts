import type { Additions } from '../../additions';
import type { Organisation } from '../../organisation';
import { hoursAgo } from '../../seeds';
import { addDays, today, weekday } from './days';
import { askFor, TIME_MODELS } from './request-models';
import { workDayFrom } from './schedules';
import { timeOf } from './time-records';

/** Holidays, absences and availability of Manuel and his team, in this week and the next. */
function seedTeam(org: Organisation): void {
  const [manuel, emma, tiago] = ['manuel', 'emma', 'tiago'].map((login) => org.person(login));
  if (!manuel || !emma || !tiago) return;
  const { holidays, absences, availability } = timeOf(org);
  const afterMonday = (days: number) => addDays(today(), days - weekday(today()));

  holidays.add({ employee: emma.code, start: afterMonday(2), end: afterMonday(4) });
  holidays.add({ employee: emma.code, start: afterMonday(7), end: afterMonday(8) });

  const waiting = { employee: tiago.code, start: afterMonday(9), end: afterMonday(11) };
  askFor(org, TIME_MODELS.holidays, waiting, { employee: tiago, at: hoursAgo(30) });

  const twice = workDayFrom(org, manuel, afterMonday(0), 1);
  const appointments = [
    [manuel, twice, '09:00', '10:30'],
    [manuel, twice, '16:00', '18:00'],
    [tiago, workDayFrom(org, tiago, afterMonday(6), 1), '09:00', '11:00'],
  ] as const;
  for (const [{ code: employee }, start, hourStart, hourEnd] of appointments) {
    absences.add({
      employee,
      start,
      hourStart,
      hourEnd,
      type: 'N',
      code: '30',
      description: ['Consulta médica', 'Medical appointment'],
      unit: 'H',
      paid: true,
    });
  }

  const onCall = { hourStart: '19:00', hourEnd: '23:00', rule: 'T' } as const;
  availability.add({ ...onCall, employee: tiago.code, start: afterMonday(1), state: 'A' });
  availability.add({ ...onCall, employee: tiago.code, start: afterMonday(3), state: 'P' });
  availability.add({ ...onCall, employee: emma.code, start: afterMonday(10), state: 'C' });
}

export const additions: Additions = (org) => ({ seed: () => seedTeam(org) });
