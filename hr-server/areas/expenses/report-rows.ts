import { COUNTRIES } from '../../data/places';
import { asListed } from '../../params';
import type { Call } from '../../route';
import { asAmount, byId, described, inMask, nameOf } from './answers';
import { CONTEXTS, CURRENCIES, GROUPS, ITEMS, ITINERARIES, VEHICLES, ZONES } from './catalogue';
import type { Named } from './catalogue';
import { totalOf, type Line, type Report, type Stay } from './reports';

// Converts a stored report to the form in which the procedures send it.

const withComma = (number: number) => String(number).replace('.', ',');

const inEuros = (lines: Line[]) =>
  asAmount(lines.reduce((sum, line) => sum + totalOf(line) * line.rate, 0));

const receiptLink = (line: Line) => (line.receipt ? `despesas/recibos/${line.id}` : '');

function named(call: Call, rows: Named[], id: string) {
  const row = byId(rows, id);
  return row && described(call, row);
}

function groupsOf(call: Call, { division, costCentre, project }: Line | Report) {
  const group = (id: string) => named(call, GROUPS, id) ?? { id: '', description: '' };
  return { division: group(division), cost_center: group(costCentre), project: group(project) };
}

function periodOf(call: Call, { lines, submitted }: Report) {
  const days = lines.flatMap(({ start, end }) => [start, end || start]).sort();
  return [submitted?.start ?? days.at(0), submitted?.end ?? days.at(-1)].map((day) =>
    inMask(call, day),
  );
}

function lineRow(call: Call, report: Report, line: Line) {
  const vehicle = byId(VEHICLES, line.vehicle);
  return {
    id: line.id,
    CAD_NRE: report.employee,
    contexto: {
      ...named(call, CONTEXTS, line.context),
      tp_expense: byId(CONTEXTS, line.context)?.kind,
    },
    id_exp_items: { id: line.item, descricao: nameOf(call, byId(ITEMS, line.item)) },
    d_start: inMask(call, line.start),
    d_end: inMask(call, line.end || line.start),
    h_start: line.startHour,
    h_end: line.endHour,
    d_buy: inMask(call, line.bought),
    amount: withComma(line.quantity),
    cost: asAmount(line.cost),
    value: asAmount(totalOf(line)),
    currency: { id: line.currency, description: byId(CURRENCIES, line.currency)?.code },
    exchange_rate: String(line.rate),
    itinerary: named(call, ITINERARIES, line.itinerary),
    free_itinerary: line.freeItinerary,
    vehicle: vehicle && {
      id: vehicle.id,
      plate: vehicle.plate,
      brand: vehicle.brand,
      type: vehicle.type,
    },
    license_plate: line.plate,
    nif: line.nif,
    nr_doc: line.invoice,
    colaboradores: asListed(line.colleagues.map((CAD_NRE) => ({ CAD_NRE }))),
    guests: line.guests,
    ...groupsOf(call, line),
    obs: line.notes,
    reasonExceeded: line.reasonExceeded,
    doc_link: receiptLink(line),
    doc_length: String(line.receipt?.content.length ?? 0),
    doc_name: line.receipt?.name,
    doc_mimetype: line.receipt?.type,
  };
}

function stayRow(call: Call, stay: Stay) {
  return {
    ID: stay.id,
    ID_COUNTRY: stay.country,
    COUNTRY_NAME: byId(COUNTRIES, stay.country)?.[call.lang],
    ID_ZONE: stay.zone,
    ZONE: nameOf(call, byId(ZONES, stay.zone)),
    D_START: inMask(call, stay.start),
    D_END: inMask(call, stay.end),
    NR_DAYS: stay.nights,
  };
}

export function openReportRow(call: Call, report: Report) {
  const [d_start, d_end] = periodOf(call, report);
  const latestFirst = [...report.lines].sort((a, b) => b.start.localeCompare(a.start));
  return {
    id: report.id,
    payment_type: report.paymentType,
    ...groupsOf(call, report),
    d_start,
    d_end,
    value: inEuros(report.lines),
    lines: asListed(latestFirst.map((line) => lineRow(call, report, line))),
    deslocacoes: asListed(report.stays.map((stay) => stayRow(call, stay))),
  };
}

/** For the approver. What the organisation paid itself, or by its card, is not refunded. */
export function headerRow(call: Call, report: Report) {
  const [D_START, D_END] = periodOf(call, report);
  const kept = report.lines.filter((line) => line.rejected === undefined);
  const rejected = report.lines.filter((line) => !kept.includes(line));
  const refunded = (lines: Line[]) => inEuros(['T', 'C'].includes(report.paymentType) ? lines : []);
  return {
    ID: report.id,
    CAD_NRE: report.employee,
    REASON: `R-${report.id}`,
    D_START,
    D_END,
    OBS: report.submitted?.reason ?? '',
    EXP_VALUE_EURO: inEuros(kept),
    REJ_EXP_VALUE_EURO: inEuros(rejected),
    REF_VALUE_EURO: refunded(kept),
    REJ_REF_VALUE_EURO: refunded(rejected),
  };
}

export function approvalLineRow(call: Call, line: Line) {
  const rejected = line.rejected === undefined ? 'N' : 'Y';
  return {
    ID: line.id,
    TYPE: nameOf(call, byId(ITEMS, line.item) ?? byId(CONTEXTS, line.context)),
    VALUE: asAmount(totalOf(line)),
    CURRENCY_REF: byId(CURRENCIES, line.currency)?.code,
    D_START: inMask(call, line.start),
    D_END: inMask(call, line.end),
    AMOUNT: withComma(line.quantity),
    PROJECT_DESC: nameOf(call, byId(GROUPS, line.project)),
    COST_CENTER_DESC: nameOf(call, byId(GROUPS, line.costCentre)),
    REJ_LINE: rejected,
    REJ_WF: rejected,
    LINE_DOC_LINK: receiptLink(line),
    LINE_DOC_LENGTH: String(line.receipt?.content.length ?? 0),
  };
}
