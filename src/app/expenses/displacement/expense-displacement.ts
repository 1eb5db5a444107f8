import { multipart } from '@core/http/multipart';
import { KelNgDateService } from '@framework/dates/date-service';
import { atNoon, readDate } from '@framework/values/read-date';
import { asText } from '@framework/values/texts';
import type { CountryRow, NamedRow } from '../expense-rows';
import type { ExpenseReportPayment } from '../report/expense-report-payment';

export type DisplacementRecord = Partial<
  Record<
    'ID' | 'ID_COUNTRY' | 'COUNTRY_NAME' | 'ID_ZONE' | 'ZONE' | 'D_START' | 'D_END' | 'NR_DAYS',
    string
  >
>;

export function nightsBetween(start: unknown, end: unknown): number {
  const nights = atNoon(readDate(end)).diff(atNoon(readDate(start)), 'day');
  return nights > 0 ? nights : 0;
}

/** A stay in one country and zone, as part of a report. */
export class ExpenseDisplacement {
  id: string;
  paisDeslocacao?: CountryRow;
  zonaDeslocacao?: NamedRow;
  dataInicioDeslocacao: unknown;
  dataFimDeslocacao: unknown;
  numNoitesDeslocacao: string | number;

  constructor(record: DisplacementRecord = {}, payment?: ExpenseReportPayment) {
    const { ID_COUNTRY, COUNTRY_NAME, ID_ZONE, ZONE } = record;
    this.id = asText(record.ID);
    if (ID_COUNTRY) this.paisDeslocacao = { ID: ID_COUNTRY, NAME: asText(COUNTRY_NAME) };
    if (ID_ZONE) this.zonaDeslocacao = { id: ID_ZONE, description: asText(ZONE) };
    this.dataInicioDeslocacao = record.D_START || payment?.dataInicio || '';
    this.dataFimDeslocacao = record.D_END || payment?.dataFim || '';
    this.numNoitesDeslocacao = asText(record.NR_DAYS) || '0';
  }

  /** Its dates are sent in the installation's date format, unlike those of an expense line. */
  toFormData(headerId = ''): FormData {
    return multipart({
      pv_id: this.id,
      pv_id_exp_header: headerId,
      pv_id_country: this.paisDeslocacao?.ID,
      pv_id_zone: this.zonaDeslocacao?.id,
      pv_d_start: KelNgDateService.getDateStr(this.dataInicioDeslocacao),
      pv_d_end: KelNgDateService.getDateStr(this.dataFimDeslocacao),
      pv_nr_days: this.numNoitesDeslocacao,
    });
  }
}
