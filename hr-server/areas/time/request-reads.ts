import { approvalsOf, mayReadProcess, type Model } from '../../approvals';
import type { Person } from '../../data/people';
import { asListed, employeeOf } from '../../params';
import { inLanguage, procedure, refuse, rest, type Call } from '../../route';
import { asHours, dayParam, readDay, slashed } from './days';
import { absenceRow, eventRow, extraWorkRow, holidayRow, keyedById, taskRow } from './event-rows';
import { EXTRA_WORK_REASONS } from './pay-tg-ot';
import { TIME_MODELS } from './request-models';
import { FLEX_RULES } from './schedule-and-marking-requests';
import { timeOf, type Holiday, type TimeList, type TimeRecord } from './time-records';

// What an approver reads about a time request. For extra work, they can also change the call-out
// premium and the grounds.

const named = (person: Person) => ({ Nome: person.fullName, Nre: person.code });

/** The process whose record has the id `pv_id`. Refuses if the caller may not see it. */
function processOf<Change extends object>(call: Call, model: Model<Change>) {
  const process = approvalsOf(call.org)
    .of(model)
    .find(({ change }) => change.ID === call.param('pv_id'));
  if (!process || mayReadProcess(call, process)) return process;
  throw refuse(call, 'Não tem acesso a este pedido.', 'You have no access to this request.');
}

/** The record with the id `pv_id`, with that id as key. "" if there is no such record. */
function byId<T extends TimeRecord>(
  call: Call,
  model: Model<object> & { list(org: Call['org']): TimeList<T> },
  rowOf: (record: T, person: Person) => object,
) {
  const process = processOf(call, model);
  const record = process && model.list(call.org).byId(process.change.ID);
  if (!record) return '';
  return { [record.id]: { ...named(process.employee), ...rowOf(record, process.employee) } };
}

function absences(call: Call) {
  if (call.param('pv_id')) {
    return { Absents: byId(call, TIME_MODELS.absence, (absence) => absenceRow(call, absence)) };
  }
  const employee = employeeOf(call, call.param('pv_cad_nre') || call.user.code);
  const [first, last] = [dayParam(call, 'pv_dt_ini'), dayParam(call, 'pv_dt_fim')];
  const found = timeOf(call.org).absences.of(employee, first, last);
  return { Absents: keyedById(found.map((absence) => absenceRow(call, absence))) };
}

function holidayKind(call: Call, { start, end, replaces = [] }: Holiday) {
  if (!replaces.length) return { Type: 'N', Description: inLanguage(call, 'Férias', 'Holidays') };
  return {
    Type: 'R',
    Description: inLanguage(call, 'Alteração de férias', 'Change of holidays'),
    OldDtStart: slashed(replaces[0]),
    OldDtEnd: slashed(replaces[replaces.length - 1]),
    NewDtStart: slashed(start),
    NewDtEnd: slashed(end),
  };
}

/** Holidays and absences in the period, without the request that the approver is looking at. */
function crossing(call: Call) {
  const employee = employeeOf(call);
  const [first, last] = [dayParam(call, 'pv_date_start'), dayParam(call, 'pv_date_end')];
  const { holidays, absences } = timeOf(call.org);
  const rows = [
    ...holidays
      .of(employee, first, last)
      .filter(({ status, start, end }) => status !== 'PEN' || start !== first || end !== last)
      .map((holiday) => ({ ...eventRow(holiday), ...holidayKind(call, holiday) })),
    ...absences.of(employee, first, last).map((absence) => absenceRow(call, absence)),
  ];
  return { records: asListed(rows.slice(0, Number(call.param('pv_nr_records')) || undefined)) };
}

function extraWork(call: Call) {
  const ExtraWork = byId(call, TIME_MODELS.extraWork, (work) => {
    const reason = EXTRA_WORK_REASONS.find(({ id }) => id === work.reason);
    return {
      ...extraWorkRow(work),
      id: work.id,
      Description: reason ? inLanguage(call, ...reason.name) : work.notes,
      Fundamentacao: work.grounds ?? '',
      DtFundamentacao: slashed(work.groundsDay ?? ''),
      TipoPlan: work.planType ?? '',
      PremioChamada: work.callPremium ? 'S' : 'N',
    };
  });
  return { ExtraWork };
}

function tasks(call: Call) {
  const Tasks = byId(call, TIME_MODELS.task, (task) => ({
    ...Object.fromEntries(task.qualifiers.map(({ label, value }) => [label, value])),
    ...taskRow(call, task),
    ImputedMinutesVHours: asHours(task.minutes),
    Qualifiers: task.qualifiers.map(({ label }) => label),
  }));
  return { Tasks };
}

function marking(call: Call) {
  const process = processOf(call, TIME_MODELS.marking);
  if (!process) return { MARKS_WFM: '' };
  const { employee, change } = process;
  return {
    MARKS_WFM: {
      NOME_REDZ: employee.name,
      CAD_NRE: employee.code,
      DATA: change.day,
      ENTRADA_SAIDA: change.type,
      HR: change.hour,
    },
  };
}

function scheduleSwap(call: Call) {
  const process = processOf(call, TIME_MODELS.scheduleSwap);
  if (!process) return { ESCALA_HOR: '' };
  const { employee, change } = process;
  const { type, code, name } = change.schedule;
  const rule = FLEX_RULES.find((one) => one.code === change.flexRule);
  const target =
    type === 'T'
      ? { CD_TURNO_PARA: code, HOR_TUR_DESC: inLanguage(call, ...name) }
      : { HOR_SEMANA_PARA: code, HOR_SEM_DESC: inLanguage(call, ...name) };
  return {
    ESCALA_HOR: {
      NOME: employee.fullName,
      CAD_NRE: employee.code,
      DT_INI: slashed(change.start),
      DT_FIM: slashed(change.end),
      DT_COMUNI: slashed(change.noticeDay),
      ...target,
      CD_FLEX: change.flexRule,
      CD_FLEX_DES: rule ? inLanguage(call, ...rule.name) : '',
      NR_MARCACOES: change.marks ?? '',
      NR_MARCACOES_MAX: change.marksMax ?? '',
      OBS: change.notes,
    },
  };
}

function workToDecide(call: Call, id: unknown) {
  const work = timeOf(call.org).extraWork.byId(String(id));
  const mine = approvalsOf(call.org).waitingFor(call.user);
  if (work?.process && mine.includes(work.process)) return work;
  throw refuse(call, 'O pedido não aguarda a sua decisão.', 'The request does not wait for you.');
}

export const routes = [
  procedure('pay_tg_abs_json.get_absents_list', absences),
  procedure('pay_tg_hol_json.get_holidays_list', (call) => ({
    Holidays: byId(call, TIME_MODELS.holidays, (holiday, person) => ({
      ...holidayRow(call, person, holiday),
      ...holidayKind(call, holiday),
    })),
  })),
  procedure('pay_tg_json.get_hol_abs_between_dates', crossing),
  procedure('pay_tg_ot_json.get_extrawork_list', extraWork),
  procedure('pay_tg_tsk_json.get_tasks_list', tasks),
  procedure('pay_tg_ass_mar_json.get_marcacoes_wfm', marking),
  procedure('pay_tg_ass_json.get_escalas_horarias_wfm', scheduleSwap),
  procedure('pay_tg_ot_json.change_premio_chamada', (call) => {
    workToDecide(call, call.param('pv_id')).callPremium = call.param('pv_premio_chamada') === 'S';
    return { text: inLanguage(call, 'Prémio alterado.', 'Call-out pay changed.') };
  }),
  rest('PUT', 'gestaoTempo/:client/:source/:lang/extraWork/changeFundaWF', (call) => {
    const { id, dtFundamentacao, fundamentacao = '', tpPlaneamento = '' } = call.body;
    Object.assign(workToDecide(call, id), {
      groundsDay: readDay(call, String(dtFundamentacao)),
      grounds: String(fundamentacao),
      planType: String(tpPlaneamento),
    });
    return { text: inLanguage(call, 'Fundamentação gravada.', 'Justification saved.') };
  }),
];
