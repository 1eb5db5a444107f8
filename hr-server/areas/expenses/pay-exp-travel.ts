import { asListed } from '../../params';
import { Envelope, inLanguage, procedure, procedures, Raw, refuse, rest } from '../../route';
import type { Call } from '../../route';
import { makeZip } from '../../zip';
import { advanceRow } from './advances';
import { byId, described, lookUp } from './answers';
import { ITEMS } from './catalogue';
import { asDownload, changeable, employeeOrUser, readable } from './own-records';
import { openTravel, saveTravel } from './save-travel';
import { expenseRow, legRow, readOnlyExpenseRow, readOnlyLegRow, travelRow } from './travel-rows';
import { closeTravel, COMPANIES, travelsOf, type Travel } from './travels';

/** Only meals, lodging and transport can be planned for a travel. */
const TRAVEL_CONTEXTS = ['c1', 'c2', 'c3'];

const named = (call: Call, name = 'pv_travel_header_id') =>
  readable(call, travelsOf(call.org).all, call.param(name));

function listed(call: Call) {
  if (call.param('pv_travel_header_id')) return [named(call)];
  const employee = employeeOrUser(call);
  return travelsOf(call.org)
    .all.filter((row) => row.employee === employee && row.status === call.param('pv_status'))
    .reverse();
}

function expenseTypes(call: Call) {
  const contexts = call.param('pv_id') ? [call.param('pv_id')] : TRAVEL_CONTEXTS;
  const rows = ITEMS.filter(({ context }) => contexts.includes(context)).map((item) => ({
    ...described(call, item),
    add_employees: item.flags?.ADD_EMPLOYEES ?? 'N',
    CTXT_ID: item.context,
  }));
  return { items: asListed(lookUp(call, rows, ['id', 'description'], '')) };
}

function colleagues(call: Call) {
  const { all } = travelsOf(call.org);
  const lineOf = (travel: Travel) => byId(travel.expenses, call.param('pv_exp_line_id'));
  const line = lineOf(readable(call, all, all.find(lineOf)?.id ?? ''));
  const rows = call.org.people
    .filter(({ code }) => line?.colleagues.includes(code))
    .map(({ code, name }) => ({ CAD_NRE: code, NOME_ABRV: name }));
  return { EXP_EMPS: asListed(rows) };
}

function rate(call: Call) {
  const travel = changeable(call, travelsOf(call.org).all, call.param('pv_id'));
  const rating = call.param('pv_classification');
  if (travel.status !== 'Z' || !/^[1-5]?$/.test(rating)) {
    return refuse(call, 'Esta classificação não é possível.', 'This rating is not possible.');
  }
  Object.assign(travel, { rating, comments: call.param('pv_comments') });
  return new Envelope(1, [inLanguage(call, 'Classificação gravada.', 'Rating saved.')], travel.id);
}

function document(call: Call) {
  const file = named(call, 'id').documents[Number(call.param('index'))];
  if (file) return new Raw(file.content, file.type);
  throw refuse(call, 'O documento já não existe.', 'The document no longer exists.');
}

export const routes = [
  ...procedures('pay_exp_travel_json', {
    get_travel_header: (call) => ({
      TRAVELS: asListed(listed(call).map((travel) => travelRow(call, travel))),
    }),
    get_travel_displacements: (call) => ({
      DISPLACEMENTS: asListed(named(call).legs.map((leg) => legRow(call, leg))),
    }),
    get_travel_displacem_regs: (call) => ({
      EXP_DISPLACEM: asListed(named(call).legs.map((leg) => readOnlyLegRow(call, leg))),
    }),
    get_lines_travel_header_json(call) {
      const travel = named(call);
      const rows = travel.expenses.map((line) => readOnlyExpenseRow(call, line, travel));
      return { EXP_LINES: asListed(rows) };
    },
    get_travel_attachments(call) {
      const { id, documents } = named(call, 'pv_id_travel_header');
      const rows = documents.map(({ name, type }, index) => ({
        DOC_LINK: `despesas/viagens/${id}/documentos/${index}`,
        NAME: name,
        MIMETYPE: type,
      }));
      return { ATTACHMENTS: asListed(rows) };
    },
    get_travel_context_items: expenseTypes,
    set_travel_header: saveTravel,
    set_exp_travel_rating: rate,
    close_exp_travel_header(call) {
      closeTravel(call.org, openTravel(call), call.user);
      return {
        text: inLanguage(call, 'Viagem enviada para aprovação.', 'Trip sent for approval.'),
      };
    },
    del_exp_travel_header(call) {
      const { all } = travelsOf(call.org);
      all.splice(all.indexOf(openTravel(call)), 1);
      return { text: inLanguage(call, 'Viagem eliminada.', 'Trip deleted.') };
    },
  }),
  procedure('pay_exp_json.get_lines_assoc_travel', (call) => ({
    LINES: asListed(named(call).expenses.map((line) => expenseRow(call, line))),
  })),
  procedure('pay_exp_json.get_exp_expenses_emps', colleagues),
  procedure('pay_exp_advan_json.get_advanc_assoc_travel', (call) => {
    const { advance } = named(call);
    return { ADVANCEMENTS: advance ? advanceRow(call, advance) : '' };
  }),
  procedure('erp_tesq_company_json.get_tesq_empresas_ac', (call) => ({
    EMPRESAS: asListed(lookUp(call, COMPANIES, ['ID', 'DESCRIPTION'], call.param('pv_sigla_e'))),
  })),
  ...['GET', 'POST'].map((verb) => rest(verb, 'despesas/viagens/:id/documentos/:index', document)),
  rest('GET', 'despesas/viagens/:id/arquivo', (call) => {
    const { id, documents } = named(call, 'id');
    return asDownload(call, `viagem-${id}.zip`, 'application/zip', makeZip(documents));
  }),
];
