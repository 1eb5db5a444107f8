import type { Additions } from '../../additions';
import { approvalsOf } from '../../approvals';
import type { Person } from '../../data/people';
import type { Organisation } from '../../organisation';
import type { Text } from '../../route';
import { hoursAgo } from '../../seeds';
import { addDays, asHours, MINUTES_A_DAY, minutesOf, today } from './days';
import { ABSENCE_CODES } from './pay-tg-abs';
import { TASKS } from './pay-tg-tsk';
import { askFor, TIME_MODELS } from './request-models';
import { planOf, workDayFrom } from './schedules';
import { timeOf, type Availability, type ExtraWork } from './time-records';
import { FROM_HOUR_BANK } from './year-figures';

// Fills the rest of each person's year. `sample-records.ts` adds the records close to today.

const COURSES: [session: Text, course: Text][] = [
  [
    ['Primeiros socorros', 'First aid'],
    ['Segurança no trabalho', 'Safety at work'],
  ],
  [
    ['Folhas de cálculo', 'Spreadsheets'],
    ['Ferramentas digitais', 'Digital tools'],
  ],
  [
    ['Proteção de dados', 'Data protection'],
    ['Conformidade', 'Compliance'],
  ],
];

const reason = (wanted: string) => ABSENCE_CODES.filter(({ code }) => code === wanted)[0];

/** Helpers to place one person's records. `count` is a number of their work days from today. */
function yearOf(org: Organisation, person: Person) {
  const time = timeOf(org);
  const employee = person.code;
  // Cache the days: each end-to-end test starts a server, and waits for this.
  const reckoned = { before: [today()], after: [today()] };
  const day = (count: number) => {
    const days = count < 0 ? reckoned.before : reckoned.after;
    while (days.length <= Math.abs(count)) {
      days.push(workDayFrom(org, person, days[days.length - 1], Math.sign(count)));
    }
    return days[Math.abs(count)];
  };
  const later = (hour: string, minutes: number) =>
    asHours((minutesOf(hour) + minutes + MINUTES_A_DAY) % MINUTES_A_DAY);
  const periods = (count: number) => planOf(org, person, day(count)).daily.periods.flat();
  const at = (count: number, hourStart: string, minutes: number) => ({
    ...{ employee, start: day(count) },
    ...{ hourStart, hourEnd: later(hourStart, minutes) },
  });
  return {
    time,
    employee,
    day,
    isFree: (count: number) =>
      [time.holidays, time.absences].every((list) => !list.of(person, day(count), day(count))[0]),
    atEntry: (count: number, minutes: number) => at(count, periods(count)[0], minutes),
    afterExit: (count: number, minutes: number) =>
      at(count, periods(count).at(-1) ?? '18:00', minutes),
  };
}

function seedEverybody(org: Organisation, person: Person): void {
  const { time, employee, isFree, atEntry, afterExit } = yearOf(org, person);
  const shift = person.login === 'beatriz' ? 0 : person.id % 4;

  const monthEnd = addDays(`${addDays(today(), -130).slice(0, 7)}-01`, -1);
  const illness = { start: addDays(monthEnd, -2), end: addDays(monthEnd, 1 + shift) };
  time.absences.add({ employee, ...illness, ...reason('40') });
  time.absences.add({ ...atEntry(-52 - shift, 90), ...reason('32') });
  time.absences.add({
    ...atEntry(-58 - shift, 60),
    ...{ type: 'N', code: FROM_HOUR_BANK, unit: 'H', paid: true },
    description: ['Gozo de banco de horas', 'Time from the hour bank'],
  });

  const extra: [count: number, minutes: number, type: ExtraWork['type']][] = [
    [-150, 120, 'T'],
    [-131, 90, 'B'],
    [-118, 60, 'I'],
    [-76, 150, 'B'],
    [-64, 120, 'T'],
    [-47, 120, 'V'],
  ];
  for (const [count, minutes, type] of extra) {
    if (isFree(count - shift)) time.extraWork.add({ ...afterExit(count - shift, minutes), type });
  }

  for (let turn = -11; turn <= 11; turn++) {
    const count = turn * 16 + 5 + shift;
    const [name, course] = COURSES[Math.abs(turn) % COURSES.length];
    if (turn % 2 === 0 && isFree(count))
      time.sessions.add({ ...atEntry(count, 180), name, course });
    if (!isFree(count + 8)) continue;
    const state: Availability['state'] = turn < 0 ? 'A' : turn < 2 ? 'P' : 'C';
    time.availability.add({ ...afterExit(count + 8, 240), rule: turn % 2 ? 'E' : 'T', state });
  }

  for (let count = -10 - shift; count > -180; count -= 19) {
    const { id: task, name: description } = TASKS[-count % TASKS.length];
    const work = { task, description, minutes: 180, qualifiers: [] };
    if (isFree(count)) time.tasks.add({ ...atEntry(count, 180), ...work });
  }
}

/** Gives Beatriz events in further states, such as swapped, rejected or still being processed. */
function seedBeatriz(org: Organisation, person: Person, manager: Person): void {
  const { time, employee, day, atEntry, afterExit } = yearOf(org, person);

  time.holidays.add({ employee, start: day(-72), end: day(-70) });
  time.holidays.add({ employee, start: day(-67), replaces: [day(-71)] });
  time.holidays.add({ employee, start: day(90), residual: 'R' });
  time.extraWork.add({
    employee,
    start: day(-17),
    hourStart: '21:00',
    hourEnd: '01:00',
    type: 'T',
  });
  time.availability.add({
    ...afterExit(-13, 240),
    ...{ rule: 'T', state: 'N' },
    refusal: ['A escala já estava completa', 'The roster was full already'],
  });

  // Together with a task, this day has more events than the calendar can show in a cell.
  const [name, course] = COURSES[1];
  time.sessions.add({
    employee,
    start: day(-10),
    hourStart: '14:00',
    hourEnd: '17:00',
    name,
    course,
  });
  time.extraWork.add({ ...afterExit(-10, 60), type: 'I' });
  time.extraWork.add({
    employee,
    start: day(-10),
    hourStart: '07:00',
    hourEnd: '08:30',
    type: 'V',
  });

  const missed = time.absences.add({
    ...atEntry(-16, 120),
    ...{ type: 'N', code: '99', unit: 'H', paid: false, toJustify: true },
    description: ['Atraso por justificar', 'Lateness to justify'],
  });
  const excuse = { ...atEntry(-16, 120), ...reason('30'), justifies: missed.id };
  const rejected = askFor(org, TIME_MODELS.absence, excuse, {
    employee: person,
    at: hoursAgo(400),
  });
  approvalsOf(org).end(rejected, 'REJ', manager, 'Falta a declaração de presença.', hoursAgo(380));

  const care = { ...atEntry(11, 150), ...reason('31'), queued: true };
  askFor(org, TIME_MODELS.absence, care, { employee: person, at: hoursAgo(1) }).seeded = true;
}

export const additions: Additions = (org) => ({
  seed() {
    const beatriz = org.person('beatriz');
    if (beatriz) seedBeatriz(org, beatriz, org.person(beatriz.manager ?? '') ?? beatriz);
    org.people.forEach((person) => seedEverybody(org, person));
  },
});
