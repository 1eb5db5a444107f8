import { Component } from '@angular/core';
import { RecordCard } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { CardBase } from '@framework/screens/bases/card-base';
import type { Remuneration } from './remuneration';

@Component({
  selector: 'remuneracoes-card',
  imports: [RecordCard, RecordScreen, RecordValue],
  template: `
    <record-card
      icon="attach_money"
      [recordScreen]="this"
      [heading]="isVisible('valor') && card().valor"
      [unit]="card().tipoValor"
      [subheading]="isVisible('enquadramento') && classification()"
    >
      <record-value key="dataInicioAtribuicao" />
      <record-value key="dataFimAtribuicao" />
      <record-value key="motivo" path="motivo.descricao" />
      <record-value key="dataInicioValor" />
      <record-value key="dataFimValor" />
    </record-card>
  `,
})
export class RemuneracoesCard extends CardBase<Remuneration> {
  protected classification(): string {
    const line = this.isVisible('linha') && this.getValue('linha.descricao');
    return [this.getValue('enquadramento.descricao'), line].filter(Boolean).join(' - ');
  }
}
