import { multipart } from '@core/http/multipart';
import { asRows } from '@core/http/read-reply';
import { isoDay } from '@framework/dates/iso-day';
import { KelNgDateService } from '@framework/dates/date-service';
import { ExpenseDisplacement } from '../displacement/expense-displacement';
import type { DisplacementRecord } from '../displacement/expense-displacement';
import type { AvailableAdvance } from '../expense-rows';
import { ExpenseLine, type LineRecord } from '../line/expense-line';
import { ExpenseReportPayment, type PaymentRecord } from './expense-report-payment';

export type ExpenseLineList = ExpenseLine[];
export type ExpenseDisplacementList = ExpenseDisplacement[];

/** The open report as the server sends it. Each list may also be one record, or "". */
export interface ReportRecord extends PaymentRecord {
  id?: string;
  nib?: string;
  iban?: string;
  swift?: string;
  value?: string;
  lines?: unknown;
  deslocacoes?: unknown;
}

/** The one report that an employee has open. */
export class ExpenseReport {
  pagamentoForm: ExpenseReportPayment;
  despesas: ExpenseLineList;
  adiantamentoForm: { adiantamentos: AvailableAdvance[] | '' } = { adiantamentos: [] };
  deslocacoes: ExpenseDisplacementList;

  constructor(record: ReportRecord = {}) {
    const payment = (this.pagamentoForm = new ExpenseReportPayment(record));
    const lines = asRows<LineRecord>(record.lines) ?? [];
    const displacements = asRows<DisplacementRecord>(record.deslocacoes) ?? [];
    this.despesas = lines.map((line) => new ExpenseLine(line, payment));
    this.deslocacoes = displacements.map((row) => new ExpenseDisplacement(row));
  }

  toFormData(withIban = false): FormData {
    const payment = this.pagamentoForm;
    return multipart(
      {
        pv_version: '2',
        pv_header_id: payment.id,
        pv_d_start: isoDay(payment.dataInicio),
        pv_d_end: isoDay(payment.dataFim),
        pv_obs: payment.motivo,
        pv_h_start: KelNgDateService.getTimeStr(payment.horaInicio),
        pv_h_end: KelNgDateService.getTimeStr(payment.horaFim),
        pv_cost_center: payment.centroCusto?.id,
        pv_division: payment.divisao?.id,
        pv_project: payment.projeto?.id,
        pv_payment_type: payment.tipoPagamento?.TYPE,
      },
      withIban ? { pv_iban: payment.iban, pv_bic_swift: payment.swift } : { pv_nib: payment.nib },
      {
        pv_pay_exp_card_id: payment.cartaoCredito && payment.cartaoCredito.ID,
        parr_advancement: (this.adiantamentoForm.adiantamentos || []).map(({ ID }) => ID),
      },
    );
  }
}
