import type { Additions } from '../../additions';
import type { Person } from '../../data/people';
import type { Organisation } from '../../organisation';
import { today } from './days';
import { workDayFrom } from './schedules';
import { timeOf } from './time-records';

// Approved records that exist when the demo starts. Days are counted in each person's own work days
// from today, so that nothing falls on a day off.

function seedPerson(org: Organisation, person: Person): void {
  const { holidays, absences, extraWork, rest } = timeOf(org);
  const employee = person.code;
  const day = (count: number) => workDayFrom(org, person, today(), count);
  // Colleagues are not all away in the same week.
  const shift = person.login === 'beatriz' ? 0 : (person.id % 5) + 1;

  holidays.add({ employee, start: day(-24 - shift * 3), end: day(-20 - shift * 3) });
  holidays.add({ employee, start: day(15 + shift * 3), end: day(19 + shift * 3) });
  if (person.login !== 'beatriz') return;

  absences.add({
    employee,
    start: day(-6),
    type: 'N',
    code: '99',
    description: ['Falta por justificar', 'Absence to justify'],
    unit: 'U',
    paid: false,
    toJustify: true,
  });
  absences.add({
    employee,
    start: day(-11),
    hourStart: '09:00',
    hourEnd: '11:00',
    type: 'N',
    code: '30',
    description: ['Consulta médica', 'Medical appointment'],
    unit: 'H',
    paid: true,
  });
  const evening = { employee, hourStart: '18:00' };
  const earned = extraWork.add({ ...evening, start: day(-14), hourEnd: '21:00', type: 'T' });
  extraWork.add({ ...evening, start: day(-4), hourEnd: '19:30', type: 'B' });
  rest.add({ employee, start: day(-8), hourStart: '17:00', hourEnd: '18:00', earnedBy: earned.id });
}

export const additions: Additions = (org) => ({
  seed: () => org.people.forEach((person) => seedPerson(org, person)),
});
