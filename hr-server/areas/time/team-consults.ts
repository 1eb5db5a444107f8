import type { Additions } from '../../additions';
import { approvalsOf } from '../../approvals';
import { domainsOf } from '../../data/domains';
import { mayActFor, photoUrl, type Person } from '../../data/people';
import { asListed, employeeOf } from '../../params';
import { Envelope, inLanguage, procedures, refuse, type Call } from '../../route';
import { compact, dayParam, daysBetween } from './days';
import { eventsOf, keyedById, type EventRow } from './event-rows';
import { hourFields, planOf } from './schedules';
import { timeOf } from './time-records';

// The events of several people, and a manager's decision on several requests at once.

type Period = [first: string, last: string];

const PUBLIC_EVENTS = 'PAY_TG_PUBLIC_CONSULT_EVENTS';

/** The fields of a record that a colleague may see: its time and status, but never the reason. */
const PUBLIC_FIELDS = /^(ID|Dt.+|Hour.+|Status|has_activity_queue|residualStatus|Re.+Days)$/;

const GROUP_OF_EXTRA_WORK: Record<string, string> = { B: 'BolsaHoras', I: 'IHT', V: 'Viagem' };

const periodOf = (call: Call, first = 'pv_dt_ini', last = 'pv_dt_fim'): Period => [
  dayParam(call, first),
  dayParam(call, last),
];

/** All days of the period, including days off. */
function scheduleOf(call: Call, person: Person, period: Period) {
  const days = daysBetween(...period).map((day) => {
    const { daily, holiday, isWorkDay } = planOf(call.org, person, day);
    const row = {
      HE1: isWorkDay ? hourFields(daily).HE1 : '',
      Feriado: holiday ? '8' : '',
      Feriado_desc: holiday ? inLanguage(call, ...holiday.name) : '',
    };
    return [compact(day), row] as const;
  });
  return Object.fromEntries(days);
}

function publicEventsOf(call: Call, person: Person, period: Period) {
  const codes = (domainsOf(call.org).get(PUBLIC_EVENTS) ?? [])
    .filter(({ value, enabled }) => enabled === 'S' && call.param('pv_events').includes(value))
    .map(({ value }) => value);
  const publicRow = (row: EventRow) =>
    Object.fromEntries(Object.entries(row).filter(([key]) => PUBLIC_FIELDS.test(key))) as EventRow;
  const groups = Object.entries(eventsOf(call, person, period, codes.join('')));
  return Object.fromEntries(groups.map(([name, rows]) => [name, rows.map(publicRow)]));
}

/** The events of several people, by group. `groupOf` may put an event into another group. */
function consult(call: Call, people: Person[], groupOf: (group: string, row: EventRow) => string) {
  const period = periodOf(call);
  const entries = people.map((person) => {
    const events = mayActFor(call, person.code)
      ? eventsOf(call, person, period, call.param('pv_events'))
      : publicEventsOf(call, person, period);
    const groups: Record<string, object> = {};
    for (const [group, rows] of Object.entries(events)) {
      for (const row of rows) Object.assign((groups[groupOf(group, row)] ??= {}), keyedById([row]));
    }
    const hours: Record<string, object> = { ...groups['Schedule'] };
    const days = Object.entries(scheduleOf(call, person, period));
    const Schedule = Object.fromEntries(days.map(([day, row]) => [day, { ...hours[day], ...row }]));
    return [
      person.code,
      { Name: person.fullName, photoUrl: photoUrl(person), ...groups, Schedule },
    ];
  });
  return { Events: entries.length ? Object.fromEntries(entries) : '' };
}

/**
 * The requests of these employees in this period that the caller can decide on: for holidays,
 * absences, extra work and tasks.
 */
function waitingIn(call: Call, employees: string[], period: Period) {
  const { holidays, absences, extraWork, tasks } = timeOf(call.org);
  const waiting = approvalsOf(call.org).waitingFor(call.user);
  const processes = employees
    .map((code) => employeeOf(call, code))
    .flatMap((one) =>
      [holidays, absences, extraWork, tasks].flatMap((list) => list.of(one, ...period)),
    )
    .map(({ process }) => process);
  return waiting.filter((process) => processes.includes(process));
}

function decideAll(call: Call): Envelope {
  const action = call.param('pv_action') === 'APR' ? 'APR' : 'REJ';
  const processes = waitingIn(call, call.list('parr_cad_nre'), periodOf(call));
  const { length } = processes;
  if (!length) return refuse(call, 'Não há pedidos por aprovar.', 'No request awaits approval.');
  for (const process of processes) approvalsOf(call.org).decide(process, action, call.user);
  const text = inLanguage(call, `Pedidos tratados: ${length}.`, `Requests handled: ${length}.`);
  return new Envelope(1, [text]);
}

export const routes = procedures('pay_tg_json', {
  get_public_consult(call) {
    const asked = call.list('parr_cad_nre');
    const people = call.org.people.filter(({ code }) => !asked.length || asked.includes(code));
    return consult(call, people, (group, row) =>
      group === 'ExtraWork' ? (GROUP_OF_EXTRA_WORK[String(row['Type'])] ?? group) : group,
    );
  },
  get_plan_dispon_consult(call) {
    const people = call.list('parr_cad_nre').map((code) => employeeOf(call, code));
    return consult(call, people, (group, row) =>
      group === 'Dispon' ? `Dispon${String(row['StatusRec'])}` : group,
    );
  },
  get_all_events_actions(call) {
    const period = periodOf(call, 'pv_date_start', 'PV_DATE_END');
    const employees = call.list('PARR_CAD_NRE').filter((code) => mayActFor(call, code));
    const actions = [
      ['APR', inLanguage(call, 'Aprovar', 'Approve')],
      ['REJ', inLanguage(call, 'Rejeitar', 'Reject')],
    ].map(([id, label]) => ({ id, label, action: `pay_tg_json.set_all_events?pv_action=${id}` }));
    return { Actions: asListed(waitingIn(call, employees, period).length ? actions : []) };
  },
  set_all_events: decideAll,
});

export const additions: Additions = () => ({
  domains: {
    [PUBLIC_EVENTS]: [
      ['HOL', 'Férias', 'Holidays'],
      ['ABS', 'Ausências', 'Absences'],
      ['EXW', 'Trabalho suplementar', 'Overtime', 'N'],
    ],
  },
});
