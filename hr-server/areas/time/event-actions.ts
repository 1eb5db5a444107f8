import { approvalsOf, type Outcome, type Process } from '../../approvals';
import { employeeOf } from '../../params';
import { inLanguage, procedures, type Call, type Text } from '../../route';
import { travelsOf } from '../expenses/travels';
import { today } from './days';
import { expenseRows } from './event-rows';
import { timeOf, type TimeRecord } from './time-records';

// The actions that the calendar offers for an event, and the procedures that some of them call.

type Offer = [applies: unknown, id: string, label: Text, action?: string];

const DECISIONS: [id: string, outcome: Outcome, label: Text, done: Text][] = [
  ['1', 'APR', ['Aprovar', 'Approve'], ['Pedido aprovado.', 'Request approved.']],
  ['2', 'REJ', ['Rejeitar', 'Reject'], ['Pedido rejeitado.', 'Request rejected.']],
  ['3', 'CAN', ['Retirar pedido', 'Withdraw request'], ['Pedido retirado.', 'Request withdrawn.']],
];

function recordOf(call: Call, kind: string, id: string): TimeRecord | undefined {
  const { absences, holidays, extraWork, tasks, availability } = timeOf(call.org);
  const lists = { ABS: absences, HOL: holidays, EXW: extraWork, TSK: tasks, DISPO: availability };
  const record = Object.entries(lists)
    .find(([code]) => code === kind)?.[1]
    .byId(id);
  return record && employeeOf(call, record.employee) && record;
}

/** Travels and expenses have an approval process too, although they aren't time records. */
function processOf(call: Call, kind: string, id: string): Process<object> | undefined {
  const person = employeeOf(call);
  if (kind === 'EXPTR') {
    return travelsOf(call.org).all.find((one) => one.id === id && one.employee === person)?.process;
  }
  if (kind !== 'EXPENSES') return recordOf(call, kind, id)?.process;
  const line = expenseRows(call, person, '0000', '9999').find(({ Id }) => Id === id);
  return approvalsOf(call.org).processes.find((one) => String(one.id) === line?.WFM_INS_MDL_ID);
}

/** The assignees decide on a request. Its employee, or whoever sent it, may withdraw it. */
function mayDecide({ user }: Call, process: Process<object>, outcome: Outcome): boolean {
  if (process.status) return false;
  if (outcome !== 'CAN') return process.assignees.includes(user);
  return process.employee === user || process.steps[0].by === user;
}

function actions(call: Call) {
  const [kind, id] = [call.param('pv_event'), call.param('pv_id')];
  const [record, process] = [recordOf(call, kind, id), processOf(call, kind, id)];
  const { absences, holidays } = timeOf(call.org);
  const isApproved = record?.status === 'APR';
  const isPast = record && record.start <= today() && /ABS|EXW|TSK/.test(kind);
  const isToCome = isApproved && record.end >= today();
  const named = (procedure: string) => `pay_tg_json.${procedure}?pv_event=${kind}&pv_id=${id}`;
  const offers: Offer[] = [
    [record && absences.byId(id)?.toJustify, 'ABS_JUST', ['Justificar', 'Justify']],
    [isToCome && kind === 'HOL', 'HOL_REPLACE', ['Trocar dias', 'Swap days']],
    [
      isToCome && holidays.byId(id)?.residual,
      'HOL_SALE',
      ['Receber em dinheiro', 'Have paid out'],
      named('sell_holidays'),
    ],
    [isPast, `${kind}_EDIT_MARS`, ['Corrigir marcações', 'Correct clockings']],
    [isPast, `${kind}_SHOW_QUAL`, ['Ver o dia', 'Show the day']],
    ...DECISIONS.map(([number, outcome, label]): Offer => [
      record && process && mayDecide(call, process, outcome),
      number,
      label,
      `${named('decide_event')}&pv_action=${outcome}`,
    ]),
    [
      isToCome && !absences.byId(id)?.toJustify,
      `${kind}_DEL`,
      ['Anular', 'Cancel'],
      named('del_event'),
    ],
    [process?.documents.length, `${kind}_DOC`, ['Documentos', 'Documents']],
    [process, `${kind}_HISTORIC`, ['Histórico', 'History']],
  ];
  return {
    Actions: offers
      .filter(([applies]) => applies)
      .map(([, ID, label, Action = '']) => ({ ID, Label: inLanguage(call, ...label), Action })),
  };
}

const declined = (call: Call, ...reason: Text) => ({
  text: inLanguage(call, ...reason),
  data: { result: '0' },
});

const asked = (call: Call) => recordOf(call, call.param('pv_event'), call.param('pv_id'));

function decide(call: Call) {
  const process = asked(call)?.process;
  const [, outcome, , done] = DECISIONS.find((one) => one[1] === call.param('pv_action')) ?? [];
  if (!process || !outcome || !done || !mayDecide(call, process, outcome)) {
    return declined(call, 'O pedido já não espera por si.', 'The request no longer awaits you.');
  }
  approvalsOf(call.org).decide(process, outcome, call.user, call.param('pv_ins_comments'));
  return { text: inLanguage(call, ...done) };
}

/** Cancels an approved record. Returns a refusal if that isn't possible. */
function cancel(call: Call, record = asked(call)) {
  if (record?.status !== 'APR') {
    return declined(call, 'O registo já não existe.', 'The record no longer exists.');
  }
  if (record.start <= today()) {
    return declined(call, 'Não se anula o que já começou.', 'What has begun cannot be cancelled.');
  }
  record.status = 'CAN';
  return undefined;
}

export const routes = procedures('pay_tg_json', {
  get_events_actions: actions,
  decide_event: decide,
  del_event: (call) => cancel(call) ?? { text: inLanguage(call, 'Pedido anulado.', 'Cancelled.') },
  sell_holidays: (call) => cancel(call) ?? { data: { result: '1' } },
});
