import { refuse, type Call } from '../../route';
import { daysBetween, readDay } from '../time/days';
import { byId, readAmount } from './answers';
import { CONTEXTS, CURRENCIES, EURO, ITEMS, type Item } from './catalogue';
import { newLine, type Line } from './reports';

/**
 * The context of an expense without a type. The client sends no context, so any other expense gets
 * the context of its type.
 */
const WITHOUT_TYPE = 'c6';

export function optionalDay(call: Call, name: string): string {
  return call.param(name) && readDay(call, call.param(name));
}

export function requireOrder(call: Call, start: string, end: string): void {
  if (start && end >= start) return;
  throw refuse(call, 'O fim não pode ser antes do início.', 'The end can’t be before the start.');
}

/** Reads the expense in the call. Refuses invalid days and amounts, and a missing vehicle. */
export function readLine(call: Call, id: string, paymentType: string): Line {
  const { param } = call;
  const item = byId(ITEMS, param('pv_item_id'));
  const [file] = call.files('pv_doc');
  const line = newLine(id, {
    context: item?.context ?? WITHOUT_TYPE,
    item: item?.id ?? '',
    start: readDay(call, param('pv_d_start')),
    end: optionalDay(call, 'pv_d_end'),
    startHour: param('pv_h_start'),
    endHour: param('pv_h_end'),
    bought: optionalDay(call, 'pv_date_buy'),
    itinerary: param('pv_id_itinerary'),
    freeItinerary: param('pv_free_itinerary'),
    vehicle: param('pv_id_vehicle'),
    plate: param('pv_license_plate'),
    nif: param('pv_nif'),
    invoice: param('pv_nr_doc'),
    colleagues: call.list('parr_add_employees'),
    guests: param('pv_guests'),
    division: param('pv_division'),
    costCentre: param('pv_cost_center'),
    project: param('pv_project'),
    notes: param('pv_obs'),
    reasonExceeded: param('pv_reason_exceeded'),
    receipt: file && { ...file, description: file.name },
  });
  if (item?.flags?.NEEDS_VEHICLE === 'S' && !line.vehicle) {
    throw refuse(call, 'Escolha uma viatura registada.', 'Choose a registered vehicle.');
  }
  return { ...line, ...(item && priceOf(call, line, item, paymentType)) };
}

function priceOf(call: Call, line: Line, item: Item, paymentType: string): Partial<Line> {
  const { kind } = byId(CONTEXTS, item.context)!;
  if (kind === 'KM') return { cost: item.price, quantity: positive(call, 'pv_amount') };
  if (kind === 'AC') {
    requireOrder(call, line.start, line.end);
    return { cost: item.price, quantity: daysBetween(line.start, line.end).length };
  }
  const quantity = positive(call, 'pv_quantity', 1);
  // The client hides the price if the company pays, but still sends one that was stored before.
  if (paymentType === 'A' && !readAmount(call.param('pv_cost'))) return { quantity };
  const currency = byId(CURRENCIES, call.param('pv_currency')) ?? EURO;
  const rate = positive(call, 'pv_exchange_rate', currency.rate);
  return { quantity, cost: positive(call, 'pv_cost'), currency: currency.id, rate };
}

function positive(call: Call, name: string, usual = NaN): number {
  const number = call.param(name) ? readAmount(call.param(name)) : usual;
  if (number > 0) return number;
  throw refuse(
    call,
    'Valores, quantidades e câmbios têm de ser maiores do que zero.',
    'Amounts, quantities and rates must be above zero.',
  );
}
