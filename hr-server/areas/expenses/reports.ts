import type { Attachment, Outcome } from '../../approvals';
import { perOrganisation, type Organisation } from '../../organisation';

// Days are stored as "2026-03-14". Choices are ids of the catalogue, "" for none.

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
  /** For one of them, in `currency`. */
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
  /** What its submission said. */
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

/** Whether a report that waits or is approved has settled the advance. */
export const isAdvanceSettled = (org: Organisation, advanceId: string) =>
  reportsOf(org).all.some(
    ({ status, submitted }) =>
      (status === 'PEN' || status === 'APR') && submitted?.advances.includes(advanceId),
  );
