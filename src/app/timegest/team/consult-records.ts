import type { ServerRow } from '@core/http/read-reply';

/**
 * "F" is the view of colleagues' events, and "GE" that of a manager's people. "T" and "E" plan the
 * availability for extra work and for the on-call roster.
 */
export type EventsConsultType = 'F' | 'GE' | 'T' | 'E';

export const plansAvailability = (type: EventsConsultType) => type === 'T' || type === 'E';

export interface TeamMemberRow {
  CAD_NRE_EMPLOYEE: string | number;
  CAD_NRE_EMPLOYEE_NOME_COMP: string;
  PHOTOURL?: string;
}

export interface BulkEventAction {
  id: string | number;
  label: string;
  /** The path of a procedure, which may have a query of its own. */
  action: string;
}

/** By employee number: the `Name` and `photoUrl`, and the records of each kind of event, by id. */
export type ConsultEventsReply = ServerRow;
