import { multipart } from '@core/http/multipart';
import { KelNgDateService } from '@framework/dates/date-service';
import { rateToSend } from '@framework/values/money';
import { asText } from '@framework/values/texts';
import type { InvitedEmployee, NamedRow } from '../expense-rows';
import { namedRow } from './travel-displacement';
import type { Company, TravelContextItem, TravelExpenseRecord } from './travel-part-rows';

export type TravelExpenseList = TravelExpense[];

const company = (ID?: string, text?: string): Company | null =>
  ID ? { ID, DESCRIPTION: asText(text) } : null;

/** One planned expense of a travel. A field that a form has emptied is "", whatever its type. */
export class TravelExpense {
  id: string;
  headerId: string;
  tipo: TravelContextItem | null;
  data: unknown;
  dataBuy: unknown;
  quantidade: string;
  expObs: string;
  expRejeitada: boolean;
  expValue: string;
  expUpload: File[] | null = null;
  expColaboradores: InvitedEmployee[];
  expUploadLength?: number;
  expUploadLink?: string;
  expUploadName?: string;
  expUploadMimetype?: string;
  expCambio: string;
  expMoeda: NamedRow | null;
  expNif: string;
  expNumFatura: string;
  expSiglaeInvoice: Company | null;
  expSiglaeImput: Company | null;
  /** The exchange rates that the server has given for this expense, the latest one last. */
  readonly serverExchangeRates: string[];

  constructor(headerId = '', record: TravelExpenseRecord = {}) {
    this.id = asText(record.ID);
    this.headerId = headerId;
    this.tipo = namedRow(record.ID_EXP_ITEMS, record.TYPE);
    this.expColaboradores = record.EMPLOYEES ?? [];
    // A stored type has no flags until its field has looked it up. If colleagues are stored, the
    // type must allow them.
    if (this.tipo && this.expColaboradores.length) this.tipo.add_employees = 'S';
    this.data = asText(record.D_START);
    this.dataBuy = asText(record.DATE_BUY);
    this.quantidade = asText(record.QUANTITY);
    this.expObs = asText(record.OBS);
    this.expRejeitada = record.REJ_LINE === 'Sim' || record.REJ_LINE === 'Yes';
    this.expValue = asText(record.VALUE);
    this.expUploadLength = record.LINE_DOC_LENGTH ? Number(record.LINE_DOC_LENGTH) : undefined;
    this.expUploadLink = record.LINE_DOC_LINK;
    this.expUploadName = record.LINE_DOC_NAME;
    this.expUploadMimetype = record.LINE_DOC_MIMETYPE;
    this.expCambio = asText(record.EXCHANGE_RATE);
    this.serverExchangeRates = [this.expCambio];
    this.expMoeda = namedRow(record.CURRENCY, record.CURRENCY_DESC);
    this.expNif = asText(record.NIF);
    this.expNumFatura = asText(record.NR_DOC);
    this.expSiglaeInvoice = company(record.SIGLA_E_INVOICE, record.DESC_INVOICE);
    this.expSiglaeImput = company(record.SIGLA_E_IMPUT, record.DESC_IMPUT);
  }

  /** Whether this is only the blank row that stands for an empty list. */
  isBlank(): boolean {
    return !(this.id || this.tipo || this.data || this.expValue || this.expObs);
  }

  /**
   * This expense's fields in the form data of the whole travel. There, the guests and files of all
   * expenses form one list each, so the counts say how many belong to this one.
   */
  toRowParts() {
    const [guests, files] = [this.guestNumbers(), this.expUpload || []];
    return {
      parr_exp_line_id: this.id,
      parr_exp_line_id_exp_items: this.tipo?.id,
      parr_exp_line_d_start: KelNgDateService.getDateStr(this.data),
      parr_exp_line_date_buy: KelNgDateService.getDateStr(this.dataBuy),
      parr_exp_line_quantity: this.quantidade || '1',
      parr_exp_line_obs: this.expObs,
      parr_exp_line_value: this.expValue,
      parr_exp_line_rej_line: this.expRejeitada ? 'Y' : 'N',
      parr_exp_line_nr_doc: this.expNumFatura,
      parr_exp_line_nif: this.expNif,
      parr_exp_line_currency: this.expMoeda?.id,
      parr_exp_line_exchange_rate: rateToSend(this.expCambio, this.serverExchangeRates),
      parr_exp_line_sigla_e_invoice: this.expSiglaeInvoice?.ID,
      parr_exp_line_sigla_e_imput: this.expSiglaeImput?.ID,
      parr_exp_line_employees: guests,
      parr_exp_line_employees_cnt: guests.length,
      parr_exp_line_doc: files,
      parr_exp_line_doc_cnt: files.length,
    };
  }

  private guestNumbers(): string[] {
    return (this.expColaboradores || []).map(({ CAD_NRE }) => CAD_NRE);
  }

  // Public API: organisations' own screens use these.

  toData(): FormData {
    return multipart({
      pv_id: this.id,
      pv_id_exp_header: this.headerId,
      pv_id_exp_items: this.tipo?.id,
      pv_d_start: KelNgDateService.getDateStr(this.data),
      pv_date_buy: KelNgDateService.getDateStr(this.dataBuy),
      pv_quantity: this.quantidade || '1',
      pv_obs: this.expObs,
      pv_cost: this.expValue,
      pv_exp_line_value: this.expValue,
      pv_rej_line: this.expRejeitada ? 'Y' : 'N',
      pv_exp_line_nr_doc: this.expNumFatura,
      pv_exp_line_nif: this.expNif,
      pv_exp_line_currency: this.expMoeda?.id,
      pv_exp_line_exchange_rate: rateToSend(this.expCambio, this.serverExchangeRates),
      pv_exp_line_sigla_e_invoice: this.expSiglaeInvoice?.ID,
      pv_exp_line_sigla_e_imput: this.expSiglaeImput?.ID,
      parr_add_employees: this.guestNumbers(),
      parr_doc: this.expUpload || [],
    });
  }
}

/** One expense for each record. A missing list, or a `TravelExpense`, gives a blank expense. */
export function toExpenseList(
  headerId: string,
  rows?: (TravelExpenseRecord | TravelExpense)[],
): TravelExpenseList {
  return (Array.isArray(rows) ? rows : [{}]).map(
    (row) => new TravelExpense(headerId, row instanceof TravelExpense ? {} : row),
  );
}
