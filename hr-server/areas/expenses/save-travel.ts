import type { Person } from '../../data/people';
import { Envelope, inLanguage, refuse, type Call } from '../../route';
import { newAdvance, type Advance } from './advances';
import { byId, readAmount } from './answers';
import { ADVANCE_TYPES, CURRENCIES } from './catalogue';
import { changeable, dayOrNone, employeeOrUser } from './own-records';
import { addTravel, closeTravel, travelsOf } from './travels';
import type { Leg, PlannedExpense, Travel } from './travels';

/** The travel that the call names, while it can still be changed. */
export function openTravel(call: Call): Travel {
  const travel = changeable(call, travelsOf(call.org).all, call.param('pv_id'));
  if (travel.status === 'O') return travel;
  throw refuse(call, 'A viagem já foi fechada.', 'The trip has been closed already.');
}

/** The form sends each field once per row. Returns, for each row, a function to read its fields. */
function rowsOf(call: Call, prefix: string) {
  const valueOf = (index: number) => (name: string) => call.list(prefix + name)[index] ?? '';
  return call.list(`${prefix}id`).map((_, index) => valueOf(index));
}

// If a hidden step of the form has no rows, the client sends a blank one. That row isn't stored.

function readLegs(call: Call): Leg[] {
  const legs = rowsOf(call, 'parr_displ_')
    .filter((part) => part('zone_1') || part('zone_2'))
    .map((part) => ({
      id: part('id') || travelsOf(call.org).nextId(),
      from: part('zone_1'),
      to: part('zone_2'),
      type: part('type'),
      start: dayOrNone(call, part('d_start')),
      startHour: part('h_start'),
      end: dayOrNone(call, part('d_end')),
      endHour: part('h_end'),
    }));
  if (!legs.some(({ start, end }) => end && end < start)) return legs;
  throw refuse(call, 'Uma deslocação acaba antes de começar.', 'A leg ends before it starts.');
}

function readExpenses(call: Call): PlannedExpense[] {
  const colleagues = call.list('parr_exp_line_employees');
  return rowsOf(call, 'parr_exp_line_')
    .filter((part) => part('id_exp_items'))
    .map((part) => ({
      id: part('id') || travelsOf(call.org).nextId(),
      item: part('id_exp_items'),
      day: dayOrNone(call, part('d_start')),
      bought: dayOrNone(call, part('date_buy')),
      quantity: part('quantity'),
      value: part('value'),
      currency: part('currency'),
      rate: part('exchange_rate'),
      invoice: part('nr_doc'),
      nif: part('nif'),
      invoicedBy: part('sigla_e_invoice'),
      chargedTo: part('sigla_e_imput'),
      notes: part('obs'),
      colleagues: colleagues.splice(0, Number(part('employees_cnt'))),
    }));
}

/** Undefined without an amount: the form always sends a default currency and account. */
function readAdvance(call: Call, employee: Person, stored?: Advance): Advance | undefined {
  if (!call.param('pv_adv_value')) return undefined;
  const value = readAmount(call.param('pv_adv_value'));
  const [type, currency] = [call.param('pv_adv_id_exp_items'), call.param('pv_adv_currency')];
  if (!(value > 0 && byId(ADVANCE_TYPES, type) && byId(CURRENCIES, currency))) {
    throw refuse(
      call,
      'O adiantamento precisa de tipo, valor e moeda.',
      'The advance needs a type, an amount and a currency.',
    );
  }
  const [iban, bic] = [call.param('pv_adv_iban'), call.param('pv_adv_bic_swift')];
  return newAdvance(call.org, employee, { ...stored, type, value, currency, iban, bic });
}

/** The call contains the whole travel: rows that it leaves out are deleted. */
export function saveTravel(call: Call) {
  const stored = call.param('pv_id') ? openTravel(call) : undefined;
  const employee = stored?.employee ?? employeeOrUser(call);
  const [reason, legs] = [call.param('pv_reason'), readLegs(call)];
  const advance = readAdvance(call, employee, stored?.advance);
  const sent: Partial<Travel> = {
    reason,
    notes: call.param('pv_obs'),
    project: call.param('pv_project'),
    costCentre: call.param('pv_cost_center'),
    legs,
    expenses: readExpenses(call),
    advance: advance && { ...advance, reason, start: legs[0]?.start, end: legs.at(-1)?.end ?? '' },
    documents: call.files('pv_doc'),
  };
  const travel = stored ? Object.assign(stored, sent) : addTravel(call.org, employee, sent);
  if (call.param('pv_close_exp_travel') === 'Y') closeTravel(call.org, travel, call.user);
  return new Envelope(1, [inLanguage(call, 'Viagem gravada.', 'Trip saved.')], travel.id);
}
