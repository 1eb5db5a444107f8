import { approvalsOf } from '../../approvals';
import type { Person } from '../../data/people';
import { inLanguage, type Call, type Text } from '../../route';
import { asAmount, byId, nameOf } from '../expenses/answers';
import { CURRENCIES, ITEMS, PAYMENT_TYPES, ZONES } from '../expenses/catalogue';
import { reportsOf } from '../expenses/reports';
import { travelsOf } from '../expenses/travels';
import { asHours, compact, daysBetween, minutesBetween, slashed } from './days';
import { replacedDays } from './holiday-balance';
import { hourFields, planOf, workDays } from './schedules';
import {
  timeOf,
  type Absence,
  type Availability,
  type ExtraWork,
  type Holiday,
  type TaskTime,
  type TimeRecord,
} from './time-records';

// A person's records, in the form that the calendars read.

type Reader = Pick<Call, 'org' | 'lang'>;
export type EventRow = Record<string, unknown> & { ID: string };

/** By type of extra work: the code of its events in the calendar. */
export const EXTRA_WORK_CODES = { T: 'EXW', B: 'BHR', I: 'IHT', V: 'TRA' };

export const AVAILABILITY_STATES: Record<Availability['state'], Text> = {
  C: ['Criado', 'Created'],
  P: ['Planeado', 'Planned'],
  E: ['Em autorização', 'Awaiting authorisation'],
  A: ['Autorizado', 'Authorised'],
  N: ['Recusado', 'Refused'],
};

const flag = (on: unknown) => (on ? 'Y' : 'N');

/** The fields that the events of all time records have. */
export const eventRow = (record: TimeRecord) => ({
  ID: record.id,
  DtStart: slashed(record.start),
  DtEnd: slashed(record.end),
  HourStart: record.hourStart,
  HourEnd: record.hourEnd,
  Status: record.status,
  has_activity_queue: flag(record.queued),
  wfm_ins_mdl_id: String(record.process?.id ?? ''),
});

/** The justifications of this absence that were rejected. */
export const rejectedFor = ({ org }: Pick<Call, 'org'>, { id }: Absence) =>
  timeOf(org).absences.all.filter(({ justifies, status }) => justifies === id && status === 'REJ');

export const absenceRow = (call: Reader, absence: Absence) => ({
  ...eventRow(absence),
  type: absence.type,
  AbsentCode: absence.code,
  Description: inLanguage(call, ...absence.description),
  Unit: absence.unit,
  paid: absence.paid ? 'R' : 'N',
  canBeJustified: absence.toJustify ? 'S' : 'N',
  rejected_lines: flag(rejectedFor(call, absence).length),
});

export function holidayRow({ org }: Reader, person: Person, holiday: Holiday) {
  const replaced = replacedDays(org, person, holiday);
  return {
    ...eventRow(holiday),
    absParamId: '',
    residualStatus: holiday.residual ?? 'N',
    ...(replaced.length > 0 && { ReplaceDays: replaced }),
  };
}

export const extraWorkRow = (work: ExtraWork) => ({ ...eventRow(work), Type: work.type });

export const taskRow = (call: Reader, task: TaskTime) => ({
  ...eventRow(task),
  Description: inLanguage(call, ...task.description),
});

function availabilityRow(call: Reader, record: Availability) {
  const { rule, state, refusal, hourStart, hourEnd } = record;
  return {
    ...eventRow(record),
    StatusRec: state,
    StatusRecDesc: inLanguage(call, ...AVAILABILITY_STATES[state]),
    RegraCode: rule,
    RegraType:
      rule === 'T'
        ? inLanguage(call, 'Trabalho suplementar', 'Overtime')
        : inLanguage(call, 'Escala de prevenção', 'On call'),
    Rejeitado: refusal ? inLanguage(call, ...refusal) : '',
    VHours: hourStart && asHours(minutesBetween(hourStart, hourEnd)),
    obs: record.notes,
  };
}

function scheduleRow(call: Reader, person: Person, day: string) {
  const { schedule, daily, marks, marksMax } = planOf(call.org, person, day);
  return {
    ID: compact(day),
    DtStart: slashed(day),
    DtEnd: slashed(day),
    HourStart: daily.periods[0][0],
    HourEnd: daily.periods[daily.periods.length - 1][1],
    Status: 'APR',
    CodHorDiario: daily.code,
    Description: inLanguage(call, ...daily.name),
    Color: daily.colour,
    TpHorario: schedule.type,
    CdHorario: schedule.code,
    nrMarcacoes: String(marks),
    nrMarcacoesMax: String(marksMax),
    ...hourFields(daily),
  };
}

/** The travels that are pending or approved. Each lasts from its first leg to its last. */
function travelRows(call: Reader, person: Person, first: string, last: string) {
  return travelsOf(call.org)
    .all.filter(({ employee, status, legs }) => employee === person && status !== 'O' && legs[0])
    .map((travel) => ({ travel, out: travel.legs[0], back: travel.legs[travel.legs.length - 1] }))
    .filter(({ out, back }) => out.start <= last && back.end >= first)
    .map(({ travel, out, back }) => ({
      ID: travel.id,
      DtStart: slashed(out.start),
      DtEnd: slashed(back.end),
      HourStart: out.startHour,
      HourEnd: back.endHour,
      Status: travel.status === 'Z' ? 'APR' : 'PEN',
      has_activity_queue: flag(travel.queued),
      wfm_ins_mdl_id: String(travel.process?.id ?? ''),
      DepartureLocal: nameOf(call, byId(ZONES, out.from)),
      DestianationLocal: nameOf(call, byId(ZONES, out.to)),
      Reference: travel.reference,
    }));
}

/** The expenses of reports that are pending or approved. */
export function expenseRows(call: Reader, person: Person, first: string, last: string) {
  const { processes } = approvalsOf(call.org);
  return reportsOf(call.org)
    .all.filter(({ employee, status }) => employee === person.code && /^(PEN|APR)$/.test(status))
    .flatMap((report) => {
      const process = processes.find(
        ({ model, change }) => model.code === 'PAY_PRO_EXPENSES' && change.ID === report.id,
      );
      const payment = PAYMENT_TYPES.find(({ type }) => type === report.paymentType);
      return report.lines
        .map((line) => ({ ...line, start: line.start || line.bought }))
        .map((line) => ({ ...line, end: line.end || line.start }))
        .filter(({ start, end }) => start <= last && end >= first)
        .map((line) => ({
          ID: line.id,
          Id: line.id,
          DtStart: slashed(line.start),
          DtEnd: slashed(line.end),
          Status: report.status,
          has_activity_queue: 'N',
          WFM_INS_MDL_ID: String(process?.id ?? ''),
          ItemDesc: nameOf(call, byId(ITEMS, line.item)),
          Obs: line.notes,
          Value: asAmount(line.cost * line.quantity),
          CurrencyCode: byId(CURRENCIES, line.currency)?.code ?? '',
          expHeaderPaymentTypeName: nameOf(call, payment),
        }));
    });
}

/** The events that overlap a period, by group. `codes` lists the kinds, such as "ABSHOLSCH". */
export function eventsOf(
  call: Reader,
  person: Person,
  [first, last]: [first: string, last: string],
  codes: string,
): Record<string, EventRow[]> {
  const time = timeOf(call.org);
  const asked: string[] = codes.match(/REST|EXPTR|DISPO|GFOSESS|EXPENSES|[A-Z]{3}/g) ?? [];
  const period = [person, first, last] as const;
  const groups: [name: string, codes: string[], rows: () => EventRow[]][] = [
    ['Absents', ['ABS'], () => time.absences.of(...period).map((one) => absenceRow(call, one))],
    [
      'Holidays',
      ['HOL'],
      () => time.holidays.of(...period).map((one) => holidayRow(call, person, one)),
    ],
    ['Tasks', ['TSK'], () => time.tasks.of(...period).map((one) => taskRow(call, one))],
    ['RestUsed', ['REST'], () => time.rest.of(...period).map(eventRow)],
    [
      'ExtraWork',
      Object.values(EXTRA_WORK_CODES),
      () =>
        time.extraWork
          .of(...period)
          .filter(({ type }) => asked.includes(EXTRA_WORK_CODES[type]))
          .map(extraWorkRow),
    ],
    [
      'Schedule',
      ['SCH'],
      () => workDays(call.org, ...period).map((day) => scheduleRow(call, person, day)),
    ],
    ['ExpTravels', ['EXPTR'], () => travelRows(call, ...period)],
    [
      'RezSessions',
      ['GFOSESS'],
      () =>
        time.sessions.of(...period).map((session) => ({
          ...eventRow(session),
          SessionName: inLanguage(call, ...session.name),
          ActionName: inLanguage(call, ...session.course),
        })),
    ],
    ['ExpList', ['EXPENSES'], () => expenseRows(call, ...period)],
    [
      'Dispon',
      ['DISPO'],
      () => time.availability.of(...period).map((one) => availabilityRow(call, one)),
    ],
  ];
  return Object.fromEntries(
    groups
      .filter(([, own]) => own.some((code) => asked.includes(code)))
      .map(([name, , rows]) => [name, rows()]),
  );
}

/** A group of events as replies send it: by id. */
export const keyedById = (rows: EventRow[]) => Object.fromEntries(rows.map((row) => [row.ID, row]));

/** The days on which the person doesn't work, and the public holidays among them. */
export function noWorkDays(call: Reader, person: Person, first: string, last: string) {
  return daysBetween(first, last)
    .map((day) => planOf(call.org, person, day))
    .filter(({ isWorkDay }) => !isWorkDay)
    .map(({ day, holiday, daily }) => ({
      DAY_DATE: slashed(day),
      ...(holiday && { FERIADO: '8', FERIADO_DESC: inLanguage(call, ...holiday.name) }),
      REST_DAY_NORMAL: daily.periods.length ? 'S' : 'N',
    }));
}
