import {
  approvalsOf,
  type Attachment,
  type Model,
  type Outcome,
  type Process,
} from '../../approvals';
import type { Person } from '../../data/people';
import { perOrganisation, type Organisation } from '../../organisation';
import { EURO } from './catalogue';

// Days are stored as "2026-03-14". Most choices are ids from `catalogue.ts`, or "".

export interface Line {
  id: string;
  context: string;
  item: string;
  start: string;
  end: string;
  startHour: string;
  endHour: string;
  bought: string;
  /** Pieces, kilometres or days. */
  quantity: number;
  /** The price of one piece, kilometre or day, in `currency`. */
  cost: number;
  currency: string;
  rate: number;
  itinerary: string;
  freeItinerary: string;
  vehicle: string;
  plate: string;
  nif: string;
  invoice: string;
  colleagues: string[];
  guests: string;
  division: string;
  costCentre: string;
  project: string;
  notes: string;
  reasonExceeded: string;
  receipt?: Attachment;
  /** The approver's comment, once they have rejected the line. */
  rejected?: string;
}

export interface Stay {
  id: string;
  country: string;
  zone: string;
  start: string;
  end: string;
  nights: string;
}

export interface Report {
  id: string;
  /** The employee's number. */
  employee: string;
  status: 'OPEN' | 'PEN' | Outcome;
  paymentType: string;
  division: string;
  costCentre: string;
  project: string;
  lines: Line[];
  stays: Stay[];
  /** Whether expenses have been returned to it since it was last read. */
  hasGrown?: boolean;
  /** Further data that was entered when the report was submitted. */
  submitted?: {
    start: string;
    end: string;
    reason: string;
    account: string;
    card: string;
    advances: string[];
  };
}

export const reportsOf = perOrganisation(() => {
  let lastId = 799;
  return { all: [] as Report[], nextId: () => String(++lastId) };
});

export const openReportOf = (org: Organisation, employee: string) =>
  reportsOf(org).all.find((report) => report.employee === employee && report.status === 'OPEN');

/** Whether the advance is settled by a report that is pending or approved. */
export const isAdvanceSettled = (org: Organisation, advanceId: string) =>
  reportsOf(org).all.some(
    ({ status, submitted }) =>
      (status === 'PEN' || status === 'APR') && submitted?.advances.includes(advanceId),
  );

export const totalOf = ({ cost, quantity }: Line) => cost * quantity;

/** Creates an expense with default values, except for those given. */
export function newLine(id: string, given: Partial<Line>): Line {
  return {
    ...{ id, context: '', item: '', start: '', end: '', startHour: '', endHour: '', bought: '' },
    ...{ quantity: 1, cost: 0, currency: EURO.id, rate: 1, nif: '', invoice: '' },
    ...{ itinerary: '', freeItinerary: '', vehicle: '', plate: '', colleagues: [], guests: '' },
    ...{ division: '', costCentre: '', project: '', notes: '', reasonExceeded: '' },
    ...given,
  };
}

const takeOutcome = (org: Organisation, { change, status }: Process) => {
  const report = reportsOf(org).all.find(({ id }) => id === change.ID);
  if (report && status) report.status = status;
  return report;
};

/**
 * Copies the expenses of a rejected or withdrawn report to the employee's open one. The copies get
 * new ids, because the old report can still be read, and receipts are found by the expense's id.
 */
function returnExpenses(org: Organisation, process: Process): void {
  const report = takeOutcome(org, process);
  if (!report) return;
  const { all, nextId } = reportsOf(org);
  const lines = report.lines.map((line) => ({ ...line, id: nextId(), rejected: undefined }));
  const open = openReportOf(org, report.employee);
  if (open) {
    open.lines.push(...lines);
    open.stays.push(...report.stays);
    open.hasGrown = true;
    // Only the types "T" and "C" refund what the employee has paid.
    if (!['T', 'C'].includes(open.paymentType)) open.paymentType = report.paymentType;
  } else {
    const stays = [...report.stays];
    all.push({ ...report, id: nextId(), status: 'OPEN', lines, stays, submitted: undefined });
  }
}

/** `change.ID` is the report's id. The approver's client gets it as `itmKey`. */
export const REPORT_MODEL: Model = {
  id: 60,
  code: 'PAY_PRO_EXPENSES',
  name: ['Relatório de despesas', 'Expense report'],
  apply: takeOutcome,
  reject: returnExpenses,
  cancel: returnExpenses,
};

export const processOf = (org: Organisation, report: Report) =>
  approvalsOf(org)
    .of(REPORT_MODEL)
    .find(({ change }) => change.ID === report.id);

export function submitReport(org: Organisation, report: Report, by?: Person, at?: Date): void {
  report.status = 'PEN';
  approvalsOf(org).propose({
    model: REPORT_MODEL,
    employee: org.person(report.employee)!,
    change: {},
    key: report.id,
    comments: report.submitted?.reason,
    documents: report.lines.flatMap(({ receipt }) => receipt ?? []),
    by,
    at,
  });
}
