import type { Process } from '../../approvals';
import type { Person } from '../../data/people';
import { perOrganisation } from '../../organisation';
import type { Text } from '../../route';

/** Waiting, approved, rejected, cancelled. */
export type TimeStatus = 'PEN' | 'APR' | 'REJ' | 'CAN';

/** What every kind of record has. */
export interface TimeRecord {
  /** Unique among all kinds; a request's `key`, and so its activity's `itmKey`. */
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
  /** The workflow is still busy with it. */
  queued?: boolean;
}

export interface Holiday extends TimeRecord {
  /** Left over from last year ("R"), or taken from the next ("A"). */
  residual?: 'R' | 'A';
  /** In a swap: the days that these take the place of. */
  replaces?: string[];
}

export interface Absence extends TimeRecord {
  /** The absence type and its code, as the request's lists give them. */
  type: string;
  code: string;
  description: Text;
  /** Hours, calendar days or work days. */
  unit: 'H' | 'C' | 'U';
  paid: boolean;
  /** Recorded by the clock, and still without a reason. */
  toJustify?: boolean;
  /** In a justification: the id of the absence that it answers. */
  justifies?: string;
  /** The days of holiday that it is taken from. */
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

/** A stretch in which someone can be called to work. */
export interface Availability extends TimeRecord {
  /** For extra work, or on a prevention roster. */
  rule: 'T' | 'E';
  /** Created, planned, awaiting authorisation, authorised, refused. */
  state: 'C' | 'P' | 'E' | 'A' | 'N';
  /** Why it was refused. */
  refusal?: Text;
  /** The group in which it was sent for approval; that request's `key`. */
  group?: string;
}

export interface TrainingSession extends TimeRecord {
  name: Text;
  course: Text;
}

type Optional = 'end' | 'hourStart' | 'hourEnd' | 'status' | 'notes';

/** Unless it says otherwise: one whole day, approved. */
export type NewRecord<T extends TimeRecord> = Omit<T, 'id' | Optional> &
  Partial<Pick<TimeRecord, Optional>>;

export class TimeList<T extends TimeRecord> {
  /** Rejected and cancelled ones too. A record is changed in place. */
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

  /** The person's approved and waiting records that touch those days, the earliest first. */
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

/** The time records of one organisation: requests, calendar, schedules and approvals share them. */
export const timeOf = perOrganisation(() => {
  let lastId = 5000;
  const nextId = () => String(++lastId);
  return {
    nextId,
    holidays: new TimeList<Holiday>(nextId),
    absences: new TimeList<Absence>(nextId),
    /** The hour bank is the type "B". */
    extraWork: new TimeList<ExtraWork>(nextId),
    tasks: new TimeList<TaskTime>(nextId),
    rest: new TimeList<Rest>(nextId),
    availability: new TimeList<Availability>(nextId),
    sessions: new TimeList<TrainingSession>(nextId),
  };
});
