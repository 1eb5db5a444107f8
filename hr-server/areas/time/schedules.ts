import type { Person } from '../../data/people';
import { perOrganisation, type Organisation } from '../../organisation';
import type { Text } from '../../route';
import { addDays, dayNumber, daysBetween, minutesBetween, weekday } from './days';
import { publicHoliday, type PublicHoliday } from './public-holidays';

/** The hours of one day. */
export interface DailySchedule {
  code: string;
  name: Text;
  /** Empty on a day off. An exit earlier than its entry is on the next day. */
  periods: [entry: string, exit: string][];
  /** "" if no colour was chosen. */
  colour: string;
}

/** A person's working pattern: a week from Monday ("S"), or a cycle of shifts ("T"). */
export interface Schedule {
  type: 'S' | 'T';
  code: string;
  name: Text;
  days: DailySchedule[];
}

/**
 * Replaces an employee's usual schedule from `start` to `end`, both included. If several changes
 * include a day, the last one counts.
 */
export interface ScheduleChange {
  /** The employee number. */
  employee: string;
  start: string;
  end: string;
  schedule: Schedule;
  /** The expected and the highest number of clockings a day, if the change sets them. */
  marks?: number;
  marksMax?: number;
}

function daily(code: string, name: Text, colour: string, ...periods: string[]): DailySchedule {
  return { code, name, colour, periods: periods.map((p) => [p.slice(0, 5), p.slice(6)]) };
}

const OFFICE = daily('D1', ['Normal', 'Regular'], '#2980B9', '09:00-13:00', '14:00-18:00');
const EARLY = daily('D2', ['Entrada cedo', 'Early start'], '#16A085', '08:00-12:00', '13:00-17:00');
const SHORT = daily('D3', ['Jornada contínua', 'Continuous day'], '', '09:00-16:00');
const MORNING = daily('M1', ['Manhã', 'Morning'], '#F39C12', '06:00-14:00');
const AFTERNOON = daily('T1', ['Tarde', 'Afternoon'], '#C0392B', '14:00-22:00');
const NIGHT = daily('N1', ['Noite', 'Night'], '#5B3F9E', '22:00-06:00');
const OFF = daily('F', ['Folga', 'Day off'], '#95A5A6');

export const DAILY_SCHEDULES = [OFFICE, EARLY, SHORT, MORNING, AFTERNOON, NIGHT, OFF];

const week = (day: DailySchedule) => [day, day, day, day, day, OFF, OFF];
const ROTATION = [MORNING, MORNING, AFTERNOON, AFTERNOON, NIGHT, NIGHT, OFF, OFF];

export const SCHEDULES: Schedule[] = [
  { type: 'S', code: '40', name: ['Semana 40h', '40-hour week'], days: week(OFFICE) },
  { type: 'S', code: '41', name: ['Semana 40h, cedo', '40-hour week, early'], days: week(EARLY) },
  { type: 'S', code: '35', name: ['Semana 35h', '35-hour week'], days: week(SHORT) },
  { type: 'T', code: '10', name: ['Turnos rotativos', 'Rotating shifts'], days: ROTATION },
  { type: 'T', code: '11', name: ['Turno da manhã', 'Morning shift'], days: [MORNING] },
  { type: 'T', code: '12', name: ['Turno da tarde', 'Afternoon shift'], days: [AFTERNOON] },
  { type: 'T', code: '13', name: ['Turno da noite', 'Night shift'], days: [NIGHT] },
];

export const findSchedule = (code: string) => SCHEDULES.find((one) => one.code === code);

/** By login. Everybody else has the first schedule. */
const USUAL: Record<string, string> = { rui: '10', emma: '41', tiago: '35' };

/** To change somebody's schedule, add to this list: all calendars read it. */
export const scheduleChangesOf = perOrganisation((): ScheduleChange[] => []);

/** Changed days of shift schedules. The key is the schedule's code, a space and the day. */
export const shiftPlansOf = perOrganisation(() => new Map<string, DailySchedule>());

/** A person's schedule on one day. */
export interface DayPlan {
  day: string;
  schedule: Schedule;
  daily: DailySchedule;
  holiday?: PublicHoliday;
  /** Shifts are worked on public holidays too. */
  isWorkDay: boolean;
  /** The planned working time; 0 on a day off. */
  minutes: number;
  marks: number;
  marksMax: number;
}

export function planOf(org: Organisation, person: Person, day: string): DayPlan {
  const change = scheduleChangesOf(org)
    .filter(({ employee, start, end }) => employee === person.code && start <= day && day <= end)
    .at(-1);
  const schedule = change?.schedule ?? findSchedule(USUAL[person.login]) ?? SCHEDULES[0];
  return planOn(org, schedule, day, change);
}

/** The plan of one day for people with this schedule. */
export function planOn(
  org: Organisation,
  schedule: Schedule,
  day: string,
  change?: ScheduleChange,
): DayPlan {
  const isShift = schedule.type === 'T';
  const place = isShift ? Math.abs(dayNumber(day)) % schedule.days.length : weekday(day);
  const daily = shiftPlansOf(org).get(`${schedule.code} ${day}`) ?? schedule.days[place];
  const holiday = publicHoliday(day);
  const periods = holiday && !isShift ? [] : daily.periods;
  const marks = change?.marks ?? periods.length * 2;
  return {
    day,
    schedule,
    daily,
    holiday,
    isWorkDay: periods.length > 0,
    minutes: periods.reduce((sum, [entry, exit]) => sum + minutesBetween(entry, exit), 0),
    marks,
    marksMax: change?.marksMax ?? marks,
  };
}

export const workDays = (org: Organisation, person: Person, first: string, last: string) =>
  daysBetween(first, last).filter((day) => planOf(org, person, day).isWorkDay);

/** The person's work day that is `count` work days after `from`, or before it if negative. */
export function workDayFrom(org: Organisation, person: Person, from: string, count: number) {
  let day = from;
  for (let left = Math.abs(count); left > 0;) {
    day = addDays(day, Math.sign(count));
    if (planOf(org, person, day).isWorkDay) left--;
  }
  return day;
}

/** The hours of entry and exit, under the names that replies use. "" if there is none. */
export function hourFields({ periods: [first, second] }: DailySchedule) {
  const [HE1, HS1] = first ?? ['', ''];
  const [HE2, HS2] = second ?? ['', ''];
  return { HE1, HS1, HE2, HS2 };
}
