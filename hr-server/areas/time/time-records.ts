import type { Process } from '../../approvals';
import type { Person } from '../../data/people';
import { perOrganisation } from '../../organisation';
import type { Text } from '../../route';

/** Waiting, approved, rejected, cancelled. */
export type TimeStatus = 'PEN' | 'APR' | 'REJ' | 'CAN';

/** The fields that all kinds of time records have. */
export interface TimeRecord {
  /** Unique among all kinds of time records. Also the request's `key`, except for availability. */
  id: string;
  /** The employee number. */
  employee: string;
  /** First and last day. */
  start: string;
  end: string;
  /** Both "" for whole days. */
  hourStart: string;
  hourEnd: string;
  status: TimeStatus;
  notes: string;
  /** The request that it came from, with its history and documents. */
  process?: Process<object>;
  /** The workflow is still processing the request. */
  queued?: boolean;
}

export interface Holiday extends TimeRecord {
  /** Left over from last year ("R"), or taken from the next ("A"). */
  residual?: 'R' | 'A';
  /** In a swap: the former days, which this holiday replaces. */
  replaces?: string[];
}

export interface Absence extends TimeRecord {
  /** The type and code of the absence. The request form lists those that can be requested. */
  type: string;
  code: string;
  description: Text;
  /** Hours, calendar days or work days. */
  unit: 'H' | 'C' | 'U';
  paid: boolean;
  /** Recorded automatically by the time clock, and not justified yet. */
  toJustify?: boolean;
  /** In a justification: the id of the absence that it justifies. */
  justifies?: string;
  /** The days of holiday that are used for this absence. */
  holidayDays?: string[];
}

export interface ExtraWork extends TimeRecord {
  /** Plain extra work, hour bank, exemption from fixed hours, travel. */
  type: 'T' | 'B' | 'I' | 'V';
  reason?: string;
  account?: string;
  article?: string;
  callPremium?: boolean;
  displacement?: string;
  planType?: string;
  grounds?: string;
  groundsDay?: string;
  ruling?: string;
  rulingDay?: string;
}

export interface TaskTime extends TimeRecord {
  task: string;
  description: Text;
  minutes: number;
  qualifiers: { label: string; value: string }[];
}

/** Compensatory rest that was taken. */
export interface Rest extends TimeRecord {
  /** The id of the extra work that earned it. */
  earnedBy?: string;
}

/** A period in which someone can be called to work. */
export interface Availability extends TimeRecord {
  /** Available for overtime ("T"), or on call ("E"). */
  rule: 'T' | 'E';
  /** Created, planned, awaiting authorisation, authorised, refused. */
  state: 'C' | 'P' | 'E' | 'A' | 'N';
  /** Why it was refused. */
  refusal?: Text;
  /** The id of the group with which it was sent for approval. Also the request's `key`. */
  group?: string;
}

export interface TrainingSession extends TimeRecord {
  name: Text;
  course: Text;
}

type Optional = 'end' | 'hourStart' | 'hourEnd' | 'status' | 'notes';

/** By default a record is for one whole day, and approved. */
export type NewRecord<T extends TimeRecord> = Omit<T, 'id' | Optional> &
  Partial<Pick<TimeRecord, Optional>>;

export class TimeList<T extends TimeRecord> {
  /** Includes rejected and cancelled records. To change a record, change the object itself. */
  readonly all: T[] = [];

  constructor(private readonly nextId: () => string) {}

  add(record: NewRecord<T>): T {
    const usual = { end: record.start, hourStart: '', hourEnd: '', status: 'APR', notes: '' };
    const added = { ...usual, ...record, id: this.nextId() } as T;
    this.all.push(added);
    return added;
  }

  byId(id: string): T | undefined {
    return this.all.find((record) => record.id === id);
  }

  /** The person's approved and pending records that overlap the period, the earliest first. */
  of(person: Person, first = '0000', last = '9999'): T[] {
    return this.all
      .filter(({ employee, status }) => employee === person.code && /APR|PEN/.test(status))
      .filter(({ start, end }) => start <= last && end >= first)
      .sort((a, b) => (a.start + a.hourStart).localeCompare(b.start + b.hourStart));
  }

  approved(person: Person, first?: string, last?: string): T[] {
    return this.of(person, first, last).filter(({ status }) => status === 'APR');
  }
}

/** The time records of one organisation: requests, calendar, clockings and approvals share them. */
export const timeOf = perOrganisation(() => {
  let lastId = 5000;
  const nextId = () => String(++lastId);
  return {
    nextId,
    holidays: new TimeList<Holiday>(nextId),
    absences: new TimeList<Absence>(nextId),
    /** Includes the hour bank, which has the type "B". */
    extraWork: new TimeList<ExtraWork>(nextId),
    tasks: new TimeList<TaskTime>(nextId),
    rest: new TimeList<Rest>(nextId),
    availability: new TimeList<Availability>(nextId),
    sessions: new TimeList<TrainingSession>(nextId),
  };
});
