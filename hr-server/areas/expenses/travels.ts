import { approvalsOf, type Model, type Process } from '../../approvals';
import type { Person } from '../../data/people';
import { perOrganisation, type Organisation } from '../../organisation';
import type { Text, Upload } from '../../route';
import { advancesOf, type Advance } from './advances';
import { byId } from './answers';

// Days are stored as "2026-03-14". Choices are ids from `catalogue.ts` or from below, or "".

export interface Leg {
  id: string;
  from: string;
  to: string;
  type: string;
  start: string;
  startHour: string;
  end: string;
  endHour: string;
}

export interface PlannedExpense {
  id: string;
  item: string;
  day: string;
  bought: string;
  quantity: string;
  /** Such as "12,50", or "" until the organisation has priced the expense. */
  value: string;
  currency: string;
  rate: string;
  invoice: string;
  nif: string;
  invoicedBy: string;
  chargedTo: string;
  notes: string;
  colleagues: string[];
}

export interface Travel {
  id: string;
  employee: Person;
  /** Open, closed for approval, concluded. */
  status: 'O' | 'C' | 'Z';
  /** Set when the travel is first closed. */
  reference: string;
  reason: string;
  notes: string;
  project: string;
  costCentre: string;
  legs: Leg[];
  expenses: PlannedExpense[];
  advance?: Advance;
  documents: Upload[];
  rating: string;
  comments: string;
  /** The latest approval process: a rejected or withdrawn travel can be closed again. */
  process?: Process<object>;
  /** An approval step is being processed. */
  queued?: boolean;
}

export const TRAVEL_STATES: Record<Travel['status'], Text> = {
  O: ['Aberta', 'Open'],
  C: ['Fechada', 'Closed'],
  Z: ['Concluída', 'Completed'],
};

export const LEG_TYPES: Record<string, Text> = {
  I: ['Ida', 'Outward'],
  V: ['Volta', 'Return'],
  E: ['Escala', 'Stopover'],
};

export const COMPANIES = [
  { ID: 'AC', DESCRIPTION: 'Acme' },
  { ID: 'AS', DESCRIPTION: 'Acme Serviços' },
  { ID: 'BE', DESCRIPTION: 'Beta' },
];

export const travelsOf = perOrganisation(() => {
  let lastId = 500;
  return { all: [] as Travel[], nextId: () => String(++lastId) };
});

export function addTravel(org: Organisation, employee: Person, more: Partial<Travel>): Travel {
  const travel: Travel = {
    ...{ reference: '', reason: '', notes: '', project: '', costCentre: '' },
    ...{ legs: [], expenses: [], documents: [], rating: '', comments: '' },
    id: travelsOf(org).nextId(),
    employee,
    status: 'O',
    ...more,
  };
  travelsOf(org).all.push(travel);
  return travel;
}

function reopen(org: Organisation, { change }: Process<object>): void {
  const travel = byId(travelsOf(org).all, change.ID);
  if (travel) Object.assign(travel, { status: 'O', queued: false });
}

/** Also approves the travel's advance, and adds it to the employee's advances. */
function conclude(org: Organisation, { change }: Process<object>): void {
  const travel = byId(travelsOf(org).all, change.ID);
  if (!travel) return;
  Object.assign(travel, { status: 'Z', queued: false });
  if (!travel.advance) return;
  advancesOf(org).all.push(
    Object.assign(travel.advance, { status: 'APR', process: travel.process }),
  );
}

export const TRAVEL_MODEL: Model<object> = {
  id: 62,
  code: 'PAY_PRO_EXP_TRAVEL',
  name: ['Viagens', 'Trips'],
  apply: conclude,
  reject: reopen,
  cancel: reopen,
};

/** Sends the travel for approval. */
export function closeTravel(org: Organisation, travel: Travel, by: Person, at?: Date) {
  const { id, employee, notes, documents } = travel;
  travel.status = 'C';
  travel.reference ||= `V-${id}`;
  return (travel.process = approvalsOf(org).propose({
    ...{ model: TRAVEL_MODEL, employee, change: {}, key: id, comments: notes, by, at },
    documents: documents.map((file) => ({ ...file, description: file.name })),
  }));
}
