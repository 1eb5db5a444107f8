import dayjs, { type Dayjs } from 'dayjs';
import { isRecord } from '@core/is-record';
import { EVENT_CODES, type TimeEventCode, type TimeEventGroup } from './event-codes';

type Id = string | number;

type TextField =
  | 'type'
  | 'Type'
  | `Dt${'Start' | 'End'}`
  | `Hour${'Start' | 'End'}`
  | 'Status'
  | 'has_activity_queue'
  | 'Description'
  | 'canBeJustified'
  | 'rejected_lines'
  | 'paid'
  | 'absType'
  | 'Unit'
  | 'absParamMsg'
  | 'residualStatus'
  | 'DepartureLocal'
  | 'DestianationLocal'
  | 'Reference'
  | 'SessionName'
  | 'ActionName'
  | 'ItemDesc'
  | 'Obs'
  | 'CurrencyCode'
  | 'expHeaderPaymentTypeName'
  | 'Color'
  | 'StatusRec'
  | 'StatusRecDesc'
  | 'RegraCode'
  | 'RegraType'
  | 'Rejeitado'
  | 'VHours'
  | 'obs';

/** An event record of any kind, with the server's names. Days are "YYYY/MM/DD", hours "HH:mm". */
export interface TimeEventRecord extends Partial<Record<TextField, string>> {
  ID?: Id;
  wfm_ins_mdl_id?: Id;
  /** Days as "YYYY-MM-DD". The server may send a single day without a list, and no days as "". */
  ReplaceDays?: string[] | string;
  ResidualDays?: string[] | string;
  dayDate?: Dayjs;
  endDate?: Dayjs;
  [field: string]: unknown;
}

/** Each group contains its records, by id. */
export type TimeEventsReply = Partial<Record<TimeEventGroup, Record<string, TimeEventRecord>>>;

type RestKind = 'DL' | 'IRCT' | 'A' | 'B' | 'C' | 'D' | 'E';

export interface RestCreditRecord extends Partial<Record<`CreditRest${RestKind}`, string>> {
  CodRegra?: string;
  DiaContexto?: string;
}

export interface RestBalanceRecord extends Partial<Record<`BALANCE_REST_${RestKind}`, string>> {
  CONTEXT_DAY?: string;
}

export interface RejectedAbsenceRecord {
  WFM_STATUS_DESC?: string;
  DATE_TIME_START?: string;
  DATE_TIME_END?: string;
  ABSENT_CODE?: Id;
  ABSENT_DESC?: string;
  MODIFIED_BY?: string;
  REJECTED_DATE?: string;
  WFM_INS_MDL_ID?: Id;
}

export interface EventActionRecord {
  ID: Id;
  Label: string;
  /** The procedure to call, with its query: "procedure?name=value". */
  Action: string;
}

type Figures<Name extends string> = Partial<Record<Name, string | number>>;

export interface CalendarResume {
  Holidays?: Figures<'RemainingDays' | 'UsedDays' | 'Aproved' | 'Pending'>;
  Absents?: Figures<'Workdays' | 'CalendarDays' | 'Hours' | 'Ocurrences'>;
  Extrawork?: Figures<'Hours' | 'Ocurrences'>;
  Rest?: Figures<'TotDebit' | 'TotCredit' | 'TotBalance'>;
  /** Present after any successful reply, even if the employee has no figures. */
  Bhrs?: Figures<'DEBITO' | 'CREDITO' | 'SALDO'>;
  /** `Rest`, `Bhrs` or both could not be read. */
  incomplete?: true;
}

/** The order in which the events of these groups are added to the calendar. */
const GROUP_CODES: TimeEventCode[] = [
  'ABS',
  'HOL',
  'TSK',
  'REST',
  'EXW',
  'SCH',
  'EXPTR',
  'GFOSESS',
  'EXPENSES',
  'DISPO',
];

/**
 * The local day of a "YYYY/MM/DD" or "YYYY-MM-DD", at noon. `readDate` would be too slow for a year
 * of records.
 */
export function eventDay(text: unknown): Dayjs {
  const parts = /^(\d{4})[/-](\d\d?)[/-](\d\d?)\b/.exec(String(text)) ?? [];
  const [year, month, day] = parts.slice(1).map(Number);
  const date = new Date(year, month - 1, day, 12);
  return dayjs(date.getMonth() === month - 1 ? date : NaN);
}

/** The records of all known groups as one list, each with the code of its group as `type`. */
export function recordsOf(reply: TimeEventsReply): TimeEventRecord[] {
  return GROUP_CODES.flatMap((type) =>
    Object.values(reply[EVENT_CODES[type].group] || {})
      .filter((record) => isRecord(record))
      .map((record) => ({
        ...record,
        ...(type === 'ABS' && { absType: record.type }),
        ...(type === 'REST' && { Status: 'APR' }),
        type,
        dayDate: eventDay(record.DtStart),
        endDate: eventDay(record.DtEnd),
      })),
  );
}

// Public API: organisations' own screens use these.

/** "PEN" is pending, "APR" approved. */
export type TimeEventStatus = 'PEN' | 'APR';
