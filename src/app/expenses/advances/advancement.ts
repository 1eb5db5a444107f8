import { LEFT_OUT, multipart } from '@core/http/multipart';
import { KelNgDateService } from '@framework/dates/date-service';
import { withPoint } from '@framework/values/money';
import { asText } from '@framework/values/texts';
import type { AdvanceType, AllowanceItem, CountryRow, Currency, NamedRow } from '../expense-rows';

export interface AdvancementRecord {
  ID?: string;
  REFERENCE?: string;
  ID_EXP_ITEMS?: string;
  VALUE?: string;
  CURRENCY?: string;
  DIVISION?: string;
  DIVISION_DESC?: string;
  DATE_ADV?: string;
  DATE_ADV_END?: string;
  STATUS_MEANING?: string;
  /** "PEN" while it waits for approval. */
  WFM_STATUS?: string;
  WFM_INS_MDL_ID?: string;
  /** The address of the advance's document, relative to the server's. */
  HEADERLINK?: string;
  /** The address of the advance's printable report, relative to the server's. */
  REPORTLINK?: string;
  PAY_DOC_MIMETYPE?: string;
  OBS?: string;
  NIB?: string;
  IBAN?: string;
  BIC_SWIFT?: string;
  ID_COUNTRY?: string;
  EXP_PARAM_ITEM_ID?: string;
}

/** A cash advance as the form edits it. An empty choice is `undefined` or "". */
export class Advancement {
  advType?: Partial<AdvanceType>;
  id: string;
  division?: NamedRow;
  advReason: string;
  value: string | number;
  coin?: Partial<Currency>;
  advDataBegin: unknown;
  advDataEnd: unknown;
  nib: string;
  country?: CountryRow;
  costHelp?: AllowanceItem;
  iban: string;
  bicSwift: string;

  constructor(record: AdvancementRecord = {}) {
    const { ID_EXP_ITEMS, CURRENCY, DIVISION, ID_COUNTRY, EXP_PARAM_ITEM_ID } = record;
    // Type and currency get only an id, so that their fields look the text up. With an empty text,
    // they would show nothing. The fields for country and allowance always look the text up.
    if (ID_EXP_ITEMS) this.advType = { id: ID_EXP_ITEMS };
    if (CURRENCY) this.coin = { id: CURRENCY };
    if (DIVISION) this.division = { id: DIVISION, description: asText(record.DIVISION_DESC) };
    if (ID_COUNTRY) this.country = { ID: ID_COUNTRY, NAME: '' };
    if (EXP_PARAM_ITEM_ID) this.costHelp = { ID: EXP_PARAM_ITEM_ID, VALUE: '' };
    this.id = asText(record.ID);
    this.advReason = asText(record.OBS);
    this.value = withPoint(record.VALUE);
    this.advDataBegin = asText(record.DATE_ADV);
    this.advDataEnd = asText(record.DATE_ADV_END);
    this.nib = asText(record.NIB);
    this.iban = asText(record.IBAN);
    this.bicSwift = asText(record.BIC_SWIFT);
  }

  toData(): FormData {
    return multipart({
      pv_id: this.id,
      pv_division: this.division?.id,
      pv_id_exp_items: this.advType?.id,
      pv_value: withPoint(this.value),
      pv_currency: this.coin?.id,
      pv_obs: this.advReason,
      pv_nib: this.nib,
      pv_iban: this.iban || LEFT_OUT,
      pv_bic_swift: this.bicSwift || LEFT_OUT,
      pv_id_country: this.country?.ID,
      pv_exp_param_item_id: this.costHelp?.ID,
      pv_date_adv: KelNgDateService.getDateStr(this.advDataBegin),
      pv_date_adv_end: KelNgDateService.getDateStr(this.advDataEnd),
    });
  }
}
