import { asText } from '@framework/values/texts';
import type { NamedRow, PaymentCard, PaymentTypeRow } from '../expense-rows';

/**
 * A division, cost centre or project. Once its field has looked it up, it has a `description`
 * instead of `desc`.
 */
export interface CostUnit {
  id: string;
  desc: string;
}

/** The fields of a report's header that have other names on the server than in the form. */
export interface PaymentRecord {
  division?: Partial<NamedRow>;
  project?: Partial<NamedRow>;
  cost_center?: Partial<NamedRow>;
  payment_type?: string;
  d_start?: string;
  d_end?: string;
  h_start?: string;
  h_end?: string;
}

/** `undefined` if there is no id: otherwise a description alone would satisfy a required field. */
export function costUnitOf(group?: Partial<CostUnit & NamedRow>): CostUnit | undefined {
  const id = asText(group?.id);
  return id ? { id, desc: asText(group?.description || group?.desc) } : undefined;
}

/**
 * The report's header, which the form's payment step edits. A field that the user has cleared is
 * "".
 */
export class ExpenseReportPayment {
  tipoPagamento?: PaymentTypeRow;
  id: string;
  cartaoCredito: PaymentCard | '';
  nib: string;
  iban: string;
  swift: string;
  dataInicio: unknown;
  dataFim: unknown;
  horaInicio: string;
  horaFim: string;
  motivo: string;
  divisao?: CostUnit;
  centroCusto?: CostUnit;
  projeto?: CostUnit;
  value: string;

  /** `source` is the server's record, or the payment step's values. */
  constructor(source: PaymentRecord & Partial<ExpenseReportPayment> = {}) {
    const type = source.payment_type || source.tipoPagamento?.TYPE;
    this.tipoPagamento = type ? { ID: '', DESCRIPTION: '', TYPE: type } : undefined;
    this.id = asText(source.id);
    this.cartaoCredito = source.cartaoCredito || '';
    this.nib = asText(source.nib);
    this.iban = asText(source.iban);
    this.swift = asText(source.swift);
    this.dataInicio = source.d_start || source.dataInicio || '';
    this.dataFim = source.d_end || source.dataFim || '';
    this.horaInicio = asText(source.h_start || source.horaInicio);
    this.horaFim = asText(source.h_end || source.horaFim);
    this.motivo = asText(source.motivo);
    this.divisao = costUnitOf(source.division ?? source.divisao);
    this.centroCusto = costUnitOf(source.cost_center ?? source.centroCusto);
    this.projeto = costUnitOf(source.project ?? source.projeto);
    this.value = asText(source.value);
  }
}
