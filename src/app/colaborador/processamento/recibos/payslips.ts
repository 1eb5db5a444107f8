import { asRows, type ServerRow } from '@core/http/read-reply';
import { asText } from '@framework/values/texts';
import { RecordList } from '../../bases/record-list';

/** A payslip, or a year's income-tax declaration. */
export class PayslipDocument {
  readonly link: string;
  /** The month. A declaration may have none, and then this is "". */
  readonly mes: string;
  readonly descricao: string;

  constructor(row: ServerRow, server: string) {
    this.link = server + asText(row['Link']);
    this.mes = asText(row['Month']);
    this.descricao = asText(row['Description']);
  }
}

export type PayslipDocumentList = RecordList<PayslipDocument>;

export interface PayslipYear {
  ano: string;
  recibos: PayslipDocumentList;
  declaracoes: PayslipDocumentList;
}

/** Every year that has a document, the latest last. Both kinds of documents come keyed by year. */
export class PayslipYearList extends RecordList<PayslipYear> {
  /** The kind that could not be read, if the other one could. */
  failedPart?: 'recibos' | 'declaracoes';

  constructor(payslips: ServerRow, declarations: ServerRow, server: string) {
    const documents = (items: unknown) =>
      new RecordList((asRows(items) ?? []).map((row) => new PayslipDocument(row, server)));
    const years = Object.keys({ ...payslips, ...declarations }).sort();
    super(
      years.map((ano) => ({
        ano,
        recibos: documents(payslips[ano]),
        declaracoes: documents(declarations[ano]),
      })),
    );
  }
}

/** The latest month first, since users mostly look for it. Within a month, keeps the order. */
export const latestFirst = (documents: readonly PayslipDocument[]) =>
  [...documents].sort((a, b) => (Number(b.mes) || 0) - (Number(a.mes) || 0));
