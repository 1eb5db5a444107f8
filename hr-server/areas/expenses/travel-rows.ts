import { asListed } from '../../params';
import { inLanguage, type Call } from '../../route';
import { withdrawalOf } from '../approvals/wfui-service';
import { APPROVAL_STATES } from './advances';
import { asAmount, byId, inMask, nameOf, readAmount } from './answers';
import { CURRENCIES, GROUPS, ITEMS, ZONES } from './catalogue';
import { COMPANIES, LEG_TYPES, TRAVEL_STATES } from './travels';
import type { Leg, PlannedExpense, Travel } from './travels';

const zoneName = (call: Call, id?: string) => nameOf(call, byId(ZONES, id));
const companyName = (id: string) => COMPANIES.find(({ ID }) => ID === id)?.DESCRIPTION ?? '';

/** From the start of the first leg to the end of the last. */
function period(call: Call, first?: Leg, last = first) {
  return {
    D_START: inMask(call, first?.start),
    H_START: first?.startHour ?? '',
    D_END: inMask(call, last?.end),
    H_END: last?.endHour ?? '',
  };
}

export function travelRow(call: Call, travel: Travel) {
  const { id, legs, advance, process, documents } = travel;
  const approval = process && (process.status || 'PEN');
  const total = travel.expenses.reduce((sum, { value }) => sum + (readAmount(value) || 0), 0);
  const withdrawal = process && !process.status && !travel.queued && withdrawalOf(process);
  return {
    ID: id,
    HEADER_ID: '',
    REFERENCE: travel.reference,
    CAD_NRE: travel.employee.code,
    REASON: travel.reason,
    OBS: travel.notes,
    STATUS: travel.status,
    STATUS_DESC: inLanguage(call, ...TRAVEL_STATES[travel.status]),
    WFM_STATUS: approval ?? '',
    WFM_STATUS_DESC: approval ? inLanguage(call, ...APPROVAL_STATES[approval]) : '',
    WFM_INS_MDL_ID: String(process?.id ?? ''),
    HAS_ACTIVITY_QUEUE: travel.queued ? 'Y' : 'N',
    ...period(call, legs[0], legs.at(-1)),
    DEPARTURE_LOCAL: zoneName(call, legs[0]?.from),
    DESTINATION_LOCAL: zoneName(call, (legs.find(({ type }) => type === 'I') ?? legs[0])?.to),
    PROJECT_ID: travel.project,
    PROJECT_DESC: nameOf(call, byId(GROUPS, travel.project)),
    COST_CENTER_ID: travel.costCentre,
    COST_CENTER_DESC: nameOf(call, byId(GROUPS, travel.costCentre)),
    TOT_EXPENSES: total ? asAmount(total) : '',
    ADV_VALUE: advance ? asAmount(advance.value) : '',
    ADV_CURRENCY: advance?.currency ?? '',
    ADV_EXP_ITEMS: advance?.type ?? '',
    CLASSIFICATION: travel.rating,
    COMMENTS: travel.comments,
    DOC_LENGTH: String(documents.length),
    ZIP_ATTACHMENTS_DOWNLOAD: documents.length ? `despesas/viagens/${id}/arquivo` : '',
    ACTIONS: asListed(
      withdrawal ? [{ Action: withdrawal, Label: inLanguage(call, 'Anular', 'Withdraw') }] : [],
    ),
  };
}

export const legRow = (call: Call, leg: Leg) => ({
  ID: leg.id,
  ZONE_1: leg.from,
  ZONE_1_DESC: zoneName(call, leg.from),
  ZONE_2: leg.to,
  ZONE_2_DESC: zoneName(call, leg.to),
  TYPE: leg.type,
  ...period(call, leg),
});

export const readOnlyLegRow = (call: Call, leg: Leg) => ({
  LOCATION_1: zoneName(call, leg.from),
  LOCATION_2: zoneName(call, leg.to),
  TYPE_DESC: leg.type in LEG_TYPES ? inLanguage(call, ...LEG_TYPES[leg.type]) : '',
  ...period(call, leg),
  OBS: '',
});

export const expenseRow = (call: Call, line: PlannedExpense) => ({
  ID: line.id,
  ID_EXP_ITEMS: line.item,
  TYPE: nameOf(call, byId(ITEMS, line.item)),
  D_START: inMask(call, line.day),
  DATE_BUY: inMask(call, line.bought),
  QUANTITY: line.quantity,
  OBS: line.notes,
  REJ_LINE: inLanguage(call, 'Não', 'No'),
  VALUE: line.value,
  EXCHANGE_RATE: line.rate,
  CURRENCY: line.currency,
  CURRENCY_DESC: byId(CURRENCIES, line.currency)?.code ?? '',
  NIF: line.nif,
  NR_DOC: line.invoice,
  SIGLA_E_INVOICE: line.invoicedBy,
  DESC_INVOICE: companyName(line.invoicedBy),
  SIGLA_E_IMPUT: line.chargedTo,
  DESC_IMPUT: companyName(line.chargedTo),
});

export const readOnlyExpenseRow = (call: Call, line: PlannedExpense, travel: Travel) => ({
  ...expenseRow(call, line),
  REFERENCE: `D-${line.id}`,
  WEEK_DAY:
    line.day &&
    new Date(line.day).toLocaleDateString(call.lang, { weekday: 'long', timeZone: 'UTC' }),
  PROJECT_DESC: nameOf(call, byId(GROUPS, travel.project)),
  ITINERARY_DESC: '',
});
