import { approvalsOf } from '../../approvals';
import { asListed } from '../../params';
import { makePdf } from '../../pdf';
import { Envelope, inLanguage, procedure, procedures, refuse, rest, type Call } from '../../route';
import { ADVANCE_MODEL, advanceReference, advanceRow, advancesOf, newAdvance } from './advances';
import { asAmount, byId, inMask, lookUp, nameOf, readAmount } from './answers';
import { ADVANCE_TYPES, CURRENCIES } from './catalogue';
import { asDownload, changeable, dayOrNone, employeeOrUser, readable } from './own-records';
import { isAdvanceSettled } from './reports';

const currencyCode = (id: string) => byId(CURRENCIES, id)?.code ?? '';

/** Pending and approved advances that no report has settled yet, the latest first. */
function running(call: Call) {
  const employee = employeeOrUser(call);
  return advancesOf(call.org)
    .all.filter((advance) => advance.employee === employee)
    .filter(({ id, status }) => ['PEN', 'APR'].includes(status) && !isAdvanceSettled(call.org, id))
    .reverse();
}

function available(call: Call) {
  const rows = running(call)
    .filter(({ status }) => status === 'APR')
    .map((advance) => ({
      ID: advance.id,
      REFERENCE: advanceReference(advance),
      DATE_ADV: inMask(call, advance.start),
      BALANCE: asAmount(advance.value),
      ADVANC_VALUE: asAmount(advance.value),
      CODE: currencyCode(advance.currency),
    }));
  return { ADVANCEMENTS: asListed(lookUp(call, rows, ['ID', 'REFERENCE'])) };
}

function request(call: Call) {
  const employee = employeeOrUser(call);
  const asked = {
    type: call.param('pv_id_exp_items'),
    value: readAmount(call.param('pv_value')),
    currency: call.param('pv_currency'),
    division: call.param('pv_division'),
    start: dayOrNone(call, call.param('pv_date_adv')),
    end: dayOrNone(call, call.param('pv_date_adv_end')),
    reason: call.param('pv_obs'),
    nib: call.param('pv_nib'),
    iban: call.param('pv_iban'),
    bic: call.param('pv_bic_swift'),
    country: call.param('pv_id_country'),
    allowance: call.param('pv_exp_param_item_id'),
  };
  if (!byId(ADVANCE_TYPES, asked.type) || !currencyCode(asked.currency)) {
    return refuse(call, 'Indique o tipo e a moeda.', 'Give the type and the currency.');
  }
  if (!(asked.value > 0)) {
    return refuse(call, 'O valor tem de ser maior que zero.', 'The amount must be above zero.');
  }
  if (asked.end && asked.end < asked.start) {
    return refuse(call, 'O fim é anterior ao início.', 'The end lies before the start.');
  }
  const advance = newAdvance(call.org, employee, asked);
  advancesOf(call.org).all.push(advance);
  advance.process = approvalsOf(call.org).propose({
    model: ADVANCE_MODEL,
    employee,
    change: {},
    key: advance.id,
    comments: advance.reason,
    by: call.user,
  });
  return new Envelope(1, [inLanguage(call, 'Adiantamento gravado.', 'Advance saved.')], advance.id);
}

function withdraw(call: Call) {
  const { process } = changeable(call, advancesOf(call.org).all, call.param('pv_header_id'));
  if (process?.model !== ADVANCE_MODEL || process.status) {
    return refuse(call, 'O pedido já foi decidido.', 'The request has been decided already.');
  }
  approvalsOf(call.org).end(process, 'CAN', call.user, call.param('pv_cancel_msg'));
  return { status: 1, text: inLanguage(call, 'Pedido cancelado.', 'Request cancelled.') };
}

function forApprover(call: Call) {
  const advance = readable(call, advancesOf(call.org).all, call.param('pv_id_exp_advancement'));
  const row = advanceRow(call, advance);
  return {
    ADVENCEMENTS: {
      ...row,
      NRE: advance.employee.name,
      CAD_NRE: advance.employee.code,
      MOEDA: currencyCode(advance.currency),
      TYPE: nameOf(call, byId(ADVANCE_TYPES, advance.type)),
      DIVISION: row.DIVISION_DESC,
    },
  };
}

function paper(call: Call) {
  const advance = readable(call, advancesOf(call.org).all, call.param('id'));
  const reference = advanceReference(advance);
  const title = call.param('paper') === 'pedido' ? 'Pedido de adiantamento' : 'Comprovativo';
  const amount = `${asAmount(advance.value)} ${currencyCode(advance.currency)}`;
  const pdf = makePdf(`${title} ${reference}`, [advance.employee.fullName, amount, advance.reason]);
  return asDownload(call, `${reference}.pdf`, 'application/pdf', pdf);
}

export const routes = [
  ...procedures('pay_exp_advan_json', {
    get_advanc_ongoing: (call) => ({
      ADVANCEMENTS: asListed(running(call).map((advance) => advanceRow(call, advance))),
    }),
    get_exp_advanc_availabl_ac: available,
    set_expenses_advancement: request,
    cancel_advance: withdraw,
  }),
  procedure('pay_exp_json.get_exp_header_advanc_json', forApprover),
  rest('GET', 'despesas/adiantamentos/:id/:paper', paper),
];
