import { readAmount } from '@framework/values/money';
import type { AdvancementRecord } from '../advances/advancement';
import type { TravelDisplacement } from './travel-displacement';
import type { TravelExpense } from './travel-expense';
import type {
  Period,
  Texts,
  TravelDisplacementRecord,
  TravelExpenseRecord,
} from './travel-part-rows';

// The rows that the travel procedures return. Dates are in the installation's date format, and
// amounts have a decimal comma.

export interface TravelAction {
  /** A procedure, "?", and its parameters. */
  Action: string;
  Label: string;
}

export interface TravelRecord extends Period {
  ID: string;
  /** The id of the expense header to which the travel's expenses belong. */
  HEADER_ID?: string;
  REFERENCE?: string;
  REASON?: string;
  OBS?: string;
  /** "O" open, "C" or "T" closed, "Z" concluded. */
  STATUS?: string;
  STATUS_DESC?: string;
  WFM_STATUS?: string;
  WFM_STATUS_DESC?: string;
  WFM_INS_MDL_ID?: string;
  /** "Y" while an approval step is being processed. */
  HAS_ACTIVITY_QUEUE?: string;
  DEPARTURE_LOCAL?: string;
  DESTINATION_LOCAL?: string;
  PROJECT_ID?: string;
  PROJECT_DESC?: string;
  COST_CENTER_ID?: string;
  COST_CENTER_DESC?: string;
  TOT_EXPENSES?: string;
  ADV_VALUE?: string;
  ADV_EXP_ITEMS?: string;
  ADV_CURRENCY?: string;
  CLASSIFICATION?: string | number;
  COMMENTS?: string;
  DOC_LINK?: string;
  /** Above 0 when the travel has documents. */
  DOC_LENGTH?: string | number;
  ZIP_ATTACHMENTS_DOWNLOAD?: string;
  ACTIONS?: TravelAction[] | TravelAction | '';
  // Not in the reply: the client reads the following separately. If a travel has no displacements
  // or expenses, the list contains a single blank one.
  DISPLACEMENTS?: (TravelDisplacementRecord | TravelDisplacement)[];
  /**
   * True if the displacements could not be read and none are known from before. The travel may have
   * some after all.
   */
  displacementsUnknown?: boolean;
  EXPENSES?: (TravelExpenseRecord | TravelExpense)[];
  ADVANCEMENT?: AdvancementRecord;
}

/** An expense line as the detail page shows it. */
export type TravelLineRecord = Texts<'TYPE' | 'REFERENCE' | 'D_START' | 'WEEK_DAY' | 'VALUE'> &
  Texts<'CURRENCY_DESC' | 'OBS' | 'PROJECT_DESC' | 'ITINERARY_DESC' | 'REJ_LINE'>;

export interface TravelAttachmentRecord {
  DOC_LINK: string;
  NAME: string;
  MIMETYPE?: string;
}

// These functions say whether a travel has a certain part, as far as its own record shows.

export const hasDocuments = ({ DOC_LENGTH }: TravelRecord) => parseInt(String(DOC_LENGTH), 10) > 0;

export const hasLegs = ({ D_START, DEPARTURE_LOCAL, DESTINATION_LOCAL }: TravelRecord) =>
  !!(D_START || DEPARTURE_LOCAL || DESTINATION_LOCAL);

/** Expenses without an amount aren't known until `EXPENSES` has been read. */
export const hasExpenses = ({ TOT_EXPENSES, EXPENSES = [] }: TravelRecord) =>
  !!readAmount(TOT_EXPENSES) || EXPENSES.some((row) => 'ID' in row);

export const hasAdvance = ({ ADV_EXP_ITEMS, ADV_VALUE }: TravelRecord) =>
  !!(ADV_EXP_ITEMS || readAmount(ADV_VALUE));
