import type { Additions } from '../../additions';
import { approvalsOf } from '../../approvals';
import type { Person } from '../../data/people';
import type { Organisation } from '../../organisation';
import type { Text } from '../../route';
import { hoursAgo, samplePdf } from '../../seeds';
import { AVAILABILITY_MODEL } from './availability-groups';
import { addDays, today, weekday } from './days';
import { askFor, TIME_MODELS } from './request-models';
import { findSchedule, workDayFrom } from './schedules';
import { timeOf } from './time-records';

// Adds a pending time request of each kind. They are all Tiago's, so that his colleagues' calendars
// stay free to try the request forms.

function seed(org: Organisation, tiago: Person): void {
  const { absences, availability, holidays, nextId } = timeOf(org);
  const approvals = approvalsOf(org);
  const employee = tiago.code;
  const day = (count: number) => workDayFrom(org, tiago, today(), count);
  // The last work day before Tiago's holidays. `team-samples.ts` requests these from Wednesday of
  // next week on.
  const beforeHolidays = workDayFrom(org, tiago, addDays(today(), 9 - weekday(today())), -1);
  const asked = (hours: number) => ({ employee: tiago, at: hoursAgo(hours) });
  const appointment = {
    employee,
    hourStart: '09:00',
    hourEnd: '11:00',
    type: 'N',
    code: '30',
    description: ['Consulta médica', 'Medical appointment'] satisfies Text,
    unit: 'H' as const,
    paid: true,
  };

  // The approver sees these absences beside the requests for extra work and for holidays.
  absences.add({ ...appointment, start: day(-3) });
  absences.add({ ...appointment, start: day(31) });

  const booked = holidays.approved(tiago, today()).at(0);
  const group = nextId();
  const onCall = { employee, group, rule: 'E', state: 'E', status: 'PEN' } as const;
  const evening = { hourStart: '18:00', hourEnd: '23:00' };
  const roster = [10, 11, 12].map((n) =>
    availability.add({ ...onCall, ...evening, start: day(n) }),
  );
  const rosterRequest = approvals.propose({
    ...asked(70),
    model: AVAILABILITY_MODEL,
    key: group,
    change: { name: ['Prevenção do armazém', 'Warehouse standby'] },
  });
  for (const record of roster) record.process = rosterRequest;

  askFor(
    org,
    TIME_MODELS.absence,
    { ...appointment, start: beforeHolidays },
    { ...asked(26), documents: [samplePdf('consulta.pdf', 'Marcação da consulta')] },
  );
  askFor(org, TIME_MODELS.holidays, { employee, start: day(30), end: day(32) }, asked(49));
  askFor(
    org,
    TIME_MODELS.holidays,
    { employee, start: day(26), replaces: booked && [booked.end] },
    asked(7),
  );
  askFor(
    org,
    TIME_MODELS.extraWork,
    {
      employee,
      start: day(-3),
      hourStart: '18:00',
      hourEnd: '20:30',
      type: 'T',
      reason: '7',
      callPremium: true,
      planType: 'E',
      grounds: 'Pico de trabalho',
      groundsDay: day(-3),
    },
    { ...asked(44), comments: 'Combinado com a equipa na reunião de segunda-feira.' },
  );
  askFor(
    org,
    TIME_MODELS.task,
    {
      employee,
      start: day(-2),
      hourStart: '14:00',
      hourEnd: '16:00',
      task: '1',
      description: ['Apoio ao cliente', 'Customer support'],
      minutes: 120,
      qualifiers: [{ label: 'Projeto', value: 'Novo armazém' }],
    },
    asked(22),
  );
  approvals.propose({
    ...asked(5),
    model: TIME_MODELS.marking,
    change: { day: day(-1), hour: '18:40', type: 'S' },
  });
  approvals.propose({
    ...asked(31),
    model: TIME_MODELS.scheduleSwap,
    change: {
      employee,
      start: day(35),
      end: day(39),
      schedule: findSchedule('41')!,
      from: '35',
      marks: 4,
      marksMax: 6,
      flexRule: '1',
      noticeDay: day(-1),
      premium: false,
      notes: 'Para levar os filhos à escola.',
    },
  });
}

export const additions: Additions = (org) => ({ seed: () => seed(org, org.person('tiago')!) });
