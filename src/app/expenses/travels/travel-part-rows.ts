import type { InvitedEmployee, NamedRow } from '../expense-rows';

export type Texts<Key extends string> = Partial<Record<Key, string>>;

export type Period = Texts<'D_START' | 'H_START' | 'D_END' | 'H_END'>;

/**
 * For a form, the server sends the zones and `TYPE`; for the detail page, the locations,
 * `TYPE_DESC` and `OBS`.
 */
export type TravelDisplacementRecord = Period &
  Texts<'ID' | 'ZONE_1' | 'ZONE_1_DESC' | 'ZONE_2' | 'ZONE_2_DESC' | 'TYPE'> &
  Texts<'LOCATION_1' | 'LOCATION_2' | 'TYPE_DESC' | 'OBS'>;

export type TravelExpenseRecord = Texts<'ID' | 'ID_EXP_ITEMS' | 'TYPE' | 'D_START' | 'DATE_BUY'> &
  Texts<'QUANTITY' | 'OBS' | 'REJ_LINE' | 'VALUE' | 'NIF' | 'NR_DOC'> &
  Texts<'LINE_DOC_LENGTH' | 'LINE_DOC_LINK' | 'LINE_DOC_NAME' | 'LINE_DOC_MIMETYPE'> &
  Texts<'EXCHANGE_RATE' | 'CURRENCY' | 'CURRENCY_DESC'> &
  Texts<'SIGLA_E_INVOICE' | 'DESC_INVOICE' | 'SIGLA_E_IMPUT' | 'DESC_IMPUT'> & {
    /** Not in the reply: the client reads them separately. */
    EMPLOYEES?: InvitedEmployee[];
  };

/** An expense type of a travel. With a stored line the server sends only its id and description. */
export interface TravelContextItem extends NamedRow {
  /** "S": colleagues may be added to the line. */
  add_employees?: string;
  CTXT_ID?: string;
}

export interface Company {
  ID: string;
  DESCRIPTION: string;
}
