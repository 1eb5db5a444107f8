// The rows that the server's expense procedures return. An id may come as a number: compare ids as
// texts.

/**
 * "T": transfer; "CC", "CF", "CP": by card; "A": paid by the organisation. Only transfers and cards
 * need further payment data.
 */
export type ExpensePaymentType = string;

/** "DG" general, "KM" mileage, "AC" allowance, "SD" displacement, "TRV" travel, "AD" advance. */
export type ExpenseKind = string;

/** For example a division, a cost centre, a project or a zone. */
export interface NamedRow {
  id: string;
  description: string;
}

export interface ExpenseUserConfig {
  version?: number | string;
  nib?: string;
  iban?: string;
  bic_swift?: string;
  user_div?: Partial<NamedRow>;
  user_cc?: Partial<NamedRow>;
  user_currency?: Partial<NamedRow>;
  prj_type?: string;
  div_type?: string;
  cc_type?: string;
  user_last_country?: { id_country?: string; id_zone?: string };
  show_reason_exceeded?: string;
  show_ac_auto?: string;
}

export interface Currency {
  id: string;
  code: string;
}

export interface AdvanceType extends NamedRow {
  /** "S": the form asks for a bank account. "N": the advance isn't paid into one. */
  ask_nib?: string;
}

export interface PaymentTypeRow {
  ID: string;
  DESCRIPTION: string;
  TYPE: ExpensePaymentType;
}

export interface ExpenseContext {
  CTXT_ID: string;
  DESCRIPTION: string;
  TP_EXPENSE: ExpenseKind;
}

/**
 * In a stored line or a favourite, a type has only `ID` and `DESCRIPTION`. A look-up adds the rest.
 */
export interface ExpenseItemType {
  ID: string;
  DESCRIPTION: string;
  ADD_EMPLOYEES?: string;
  ADD_GUESTS?: string;
  VLD_NIF?: string;
  VLD_NR_DOC?: string;
  VLD_LICENSE_PLATE?: string;
  NEEDS_VEHICLE?: string;
  KM_TYPE?: string;
}

export interface Itinerary {
  ID: string;
  VALUE: string;
  KMS?: string;
}

export interface Vehicle {
  ID: string;
  PLATE: string;
  BRAND: string;
  TYPE: string;
}

export interface InvitedEmployee {
  CAD_NRE: string;
  NOME_ABRV?: string;
}

export interface AvailableAdvance {
  ID: string;
  REFERENCE?: string;
  DATE_ADV?: string;
  BALANCE?: string;
  ADVANC_VALUE?: string;
  CODE?: string;
}

export interface PaymentCard {
  ID: string;
  CARD_NR: string;
}

export interface CountryRow {
  ID: string;
  NAME: string;
  ALPHA_2?: string;
}

export interface AllowanceItem {
  ID: string;
  VALUE: string;
}
