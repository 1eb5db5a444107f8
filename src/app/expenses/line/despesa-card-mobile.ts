import { Component, inject } from '@angular/core';
import { ConfigService } from '@core/config/config-service';
import { HttpApiService } from '@core/http/http-api-service';
import { readAmount, withPoint } from '@framework/values/money';
import { decimalSign, shownNumber } from '@framework/values/typed-number';
import { ReportCardBase } from '../report/report-card-base';
import { SummaryCard } from '../report/summary-card';
import type { ExpenseLine } from './expense-line';

@Component({
  selector: 'despesa-card-mobile',
  imports: [SummaryCard],
  template: `
    @let line = content();
    <summary-card
      [picture]="
        hasFicheiro() ? getFicheiro(line.doc_link) + '#' + line.doc_length + line.doc_name : ''
      "
      [above]="line.data"
      [heading]="getValue()"
      [below]="line.contexto?.DESCRIPTION"
      [detail]="line.tipo?.DESCRIPTION"
      [name]="name()"
      (opened)="editarDespesa()"
      (removed)="removerDespesa()"
    />
  `,
})
export class DespesaCardMobile extends ReportCardBase<ExpenseLine> {
  readonly #http = inject(HttpApiService);
  readonly #decimalSign = decimalSign(inject(ConfigService));

  editarDespesa(): void {
    this.expenses.setCurrentExpenseSelected(this.content());
    this.openForm('Despesa');
  }

  removerDespesa(): Promise<void> {
    return this.removeIfConfirmed(['deleteDespesaTitle', 'deleteDespesaMsg'], () =>
      this.expenses.removeExpense(this.content().id),
    );
  }

  getFicheiro(link: string): string {
    return this.#http.getHttpServer() + link;
  }

  hasFicheiro(): boolean {
    const { doc_length, doc_mimetype } = this.content();
    return parseInt(doc_length, 10) > 0 && doc_mimetype.split('/')[0] === 'image';
  }

  /** The amount and its currency, formatted as in the line's form. */
  getValue(): string {
    const { total, valor, moeda } = this.content();
    const amount = total || valor;
    const plain = readAmount(amount) === undefined ? amount : withPoint(amount);
    return `${shownNumber(plain, this.#decimalSign)} ${moeda?.code ?? ''}`.trim();
  }

  protected name(): string {
    const { tipo, contexto, data } = this.content();
    const what = tipo?.DESCRIPTION || contexto?.DESCRIPTION;
    return [what, data, this.getValue()].filter(Boolean).join(', ');
  }
}
