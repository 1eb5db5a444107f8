import type { Additions } from '../../additions';
import { photoUrl, type Person } from '../../data/people';
import type { Organisation } from '../../organisation';
import { asListed, employeeOf } from '../../params';
import { Envelope, inLanguage, procedure, procedures, refuse, type Call } from '../../route';
import { sheetModels } from '../../workbook';
import { compact, dayNumber, dayParam, daysBetween, readDay } from './days';
import { requireFound, matches } from './request-params';
import {
  DAILY_SCHEDULES,
  findSchedule,
  hourFields,
  planOf,
  planOn,
  scheduleChangesOf,
  shiftPlansOf,
  type DayPlan,
} from './schedules';

const CHANGES_SCHEDULES = 'PAY_TG_ASS_SCH_ALTERAR_HORARIO';
const PLANS_SHIFTS = 'PAY_TG_ASS_SCH_PLANOS_TURNO_ACCESS';
const LONGEST_PERIOD = 366;

const teamOf = (org: Organisation, { code }: Person) =>
  org.people.filter(({ manager }) => manager === code);

function requireRight(call: Call, right: string): void {
  if (call.user.rights.includes(right)) return;
  throw refuse(call, 'Não tem permissão para alterar horários.', 'You may not change schedules.');
}

function periodIn(call: Call, startName: string, endName: string): [string, string] {
  const [start, end] = [dayParam(call, startName), dayParam(call, endName)];
  if (end >= start) return [start, end];
  throw refuse(
    call,
    'A data de fim é anterior à de início.',
    'The end date lies before the start date.',
  );
}

function daysIn(call: Call, startName = 'pv_dt_ini', endName = 'pv_dt_fim'): string[] {
  const [start, end] = periodIn(call, startName, endName);
  if (dayNumber(end) - dayNumber(start) < LONGEST_PERIOD) return daysBetween(start, end);
  throw refuse(call, 'O período não pode passar de um ano.', 'The period cannot exceed a year.');
}

const scheduleIn = (call: Call, code: string) =>
  requireFound(call, findSchedule(code), 'um horário', 'a schedule');

/** A public holiday without work is sent as a day off. */
function dayRow(call: Call, { daily, isWorkDay, holiday, marks, marksMax }: DayPlan) {
  const shown = isWorkDay ? daily : DAILY_SCHEDULES.find(({ periods }) => !periods.length)!;
  return {
    CdHorDaily: shown.code,
    DescDaily: inLanguage(call, ...shown.name),
    ...(isWorkDay && hourFields(shown)),
    Color: shown.colour,
    Feriado: holiday ? '8' : '',
    Feriado_desc: holiday ? inLanguage(call, ...holiday.name) : '',
    NrMarcacoes: String(marks),
    NrMarcacoesMax: String(marksMax),
  };
}

const byDay = (call: Call, plans: DayPlan[]) =>
  Object.fromEntries(plans.map((plan) => [compact(plan.day), dayRow(call, plan)]));

/**
 * People, with the days on which they have the schedule and type that the call asks for. Without
 * `named`, these are all people who have such days.
 */
function plansAsked(call: Call, named: string[]) {
  const days = daysIn(call);
  const isWanted = ({ schedule }: DayPlan) =>
    [schedule.code, ''].includes(call.param('pv_cd_horario')) &&
    [schedule.type, ''].includes(call.param('pv_tp_horario'));
  const people = named.length
    ? named.flatMap((code) => call.org.person(code) ?? [])
    : call.org.people;
  return people
    .map((person) => ({
      person,
      plans: days.map((day) => planOf(call.org, person, day)).filter(isWanted),
    }))
    .filter(({ plans }) => named.length || plans.length);
}

function changeSchedule(call: Call) {
  requireRight(call, CHANGES_SCHEDULES);
  const employee = employeeOf(call).code;
  const [start, end] = periodIn(call, 'pv_dt_start', 'pv_dt_end');
  const schedule = scheduleIn(call, call.param('pv_cod_to'));
  const [marks, marksMax] = ['pv_marcacoes', 'pv_marcacoes_max'].map(
    (name) => Number(call.param(name)) || undefined,
  );
  const id = scheduleChangesOf(call.org).push({ employee, start, end, schedule, marks, marksMax });
  return new Envelope(1, [inLanguage(call, 'Alteração registada.', 'Change saved.')], String(id));
}

function planShifts(call: Call) {
  requireRight(call, PLANS_SHIFTS);
  const { code } = scheduleIn(call, call.param('pv_cd_turno'));
  const found = DAILY_SCHEDULES.find((daily) => daily.code === call.param('pv_cd_hor_diario'));
  const daily = requireFound(call, found, 'um horário diário', 'a daily schedule');
  for (const day of daysIn(call, 'pv_dt_start', 'pv_dt_end'))
    shiftPlansOf(call.org).set(`${code} ${day}`, daily);
  return inLanguage(call, 'Plano de turnos gravado.', 'Shift plan saved.');
}

function clearShifts(call: Call) {
  requireRight(call, PLANS_SHIFTS);
  const codes = call.list('parr_cd_turno');
  const keys = call.list('parr_data').map((day, index) => `${codes[index]} ${readDay(call, day)}`);
  if (!keys.length) throw refuse(call, 'Indique pelo menos um dia.', 'Name at least one day.');
  for (const key of keys) shiftPlansOf(call.org).delete(key);
  return inLanguage(call, 'Plano de turnos apagado.', 'Shift plan removed.');
}

export const routes = [
  procedure('pay_man_json.get_chefias_json', (call) => {
    const node = (person: Person) => ({
      nre: person.code,
      name: person.fullName,
      photoUrl: photoUrl(person),
    });
    const leader = employeeOf(call);
    const children = teamOf(call.org, leader).map(node);
    return { ...node(leader), ...(children.length > 0 && { children }) };
  }),
  ...procedures('pay_tg_ass_sch_json', {
    get_schedule_colabs_info: (call) => {
      const people = plansAsked(call, call.list('parr_cad_nre')).map(({ person, plans }) => [
        person.code,
        { Name: person.fullName, photoUrl: photoUrl(person), InfoSchedule: byDay(call, plans) },
      ]);
      return people.length ? { Colabs: Object.fromEntries(people) } : {};
    },
    get_daily_hours: (call) => {
      const schedule = scheduleIn(call, call.param('pv_cd_horario'));
      return {
        Days: byDay(
          call,
          daysIn(call).map((day) => planOn(call.org, schedule, day)),
        ),
      };
    },
    get_daily_hours_ac: (call) => {
      const rows = DAILY_SCHEDULES.map(({ code, name }) => ({
        CD_HOR_DIARIO: code,
        DESIG: inLanguage(call, ...name),
      }));
      // A complete code finds only its own schedule: "F" also occurs in "Afternoon".
      const search = call.param('pv_search');
      const exact = rows.filter((row) => row.CD_HOR_DIARIO === search);
      const found = rows.filter((row) => matches(search, `${row.CD_HOR_DIARIO} - ${row.DESIG}`));
      return { SCHEDULE: asListed(exact.length ? exact : found) };
    },
    set_schedule_change: changeSchedule,
    set_planos_turno: planShifts,
    del_planos_turno: clearShifts,
  }),
];

// The client doesn't encode the address in the `url` parameter. So only that address's first
// parameter arrives as part of it, and all others as parameters of this call.
sheetModels.set('dolvane-pay-tg-sch-teams', (call, url) => {
  const named = [...url.searchParams.getAll('parr_cad_nre'), ...call.list('parr_cad_nre')];
  const days = daysIn(call);
  return {
    titles: [inLanguage(call, 'Número', 'Number'), inLanguage(call, 'Nome', 'Name'), ...days],
    rows: plansAsked(call, named).map(({ person, plans }) => {
      const rows = byDay(call, plans);
      return [person.code, person.fullName, ...days.map((day) => rows[compact(day)]?.CdHorDaily)];
    }),
  };
});

export const additions: Additions = (org) => {
  const leads = (person: Person) => teamOf(org, person).length > 0;
  return {
    rights: { [CHANGES_SCHEDULES]: leads, [PLANS_SHIFTS]: ({ login }) => login === 'manuel' },
    fieldRules: { TarveloSchedules: { changeScheduleBtn: { atomo: CHANGES_SCHEDULES } } },
    domains: {
      PAY_TG_ASS_SCH_DIA_TURNO: [
        ['0', 'Dia de trabalho', 'Work day'],
        ['1', 'Descanso complementar', 'Additional rest'],
        ['2', 'Descanso obrigatório', 'Compulsory rest'],
      ],
    },
  };
};
