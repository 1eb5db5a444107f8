import type { ServerRow } from '@core/http/read-reply';

/** Colleagues' events, a manager's people, and availability for extra work and for the prevention roster. */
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

/** By employee number: `Name`, `photoUrl`, and each group with its records by id. */
export type ConsultEventsReply = ServerRow;
