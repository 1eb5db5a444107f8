import { Component, computed } from '@angular/core';
import { ReportCardBase } from '../report/report-card-base';
import { SummaryCard } from '../report/summary-card';
import type { ExpenseDisplacement } from './expense-displacement';

@Component({
  selector: 'app-deslocacao-card-mobile',
  imports: [SummaryCard],
  template: `
    @let stay = content();
    <summary-card
      [above]="stay.paisDeslocacao?.NAME"
      [heading]="stay.zonaDeslocacao?.description"
      [below]="period()"
      [detail]="stay.numNoitesDeslocacao + ' ' + label('noites')"
      [name]="name()"
      (opened)="editarDeslocacao()"
      (removed)="removerDeslocacao()"
    />
  `,
})
export class DeslocacaoCardMobile extends ReportCardBase<ExpenseDisplacement> {
  protected readonly period = computed(() => {
    const { dataInicioDeslocacao, dataFimDeslocacao } = this.content();
    return [dataInicioDeslocacao, dataFimDeslocacao].filter(Boolean).join(' - ');
  });
  protected readonly name = computed(() => {
    const { zonaDeslocacao, paisDeslocacao } = this.content();
    const place = zonaDeslocacao?.description || paisDeslocacao?.NAME;
    return [place, this.period()].filter(Boolean).join(', ');
  });

  editarDeslocacao(): void {
    this.expenses.setCurrentDeslocacao(this.content());
    this.openForm('Deslocacao');
  }

  removerDeslocacao(): Promise<void> {
    return this.removeIfConfirmed(['deleteDeslocacaoTitle', 'deleteDeslocacaoMsg'], () =>
      this.expenses.removeDeslocacao(this.content().id),
    );
  }
}
