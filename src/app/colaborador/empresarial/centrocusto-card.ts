import { Component } from '@angular/core';
import { RecordCard } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import type { CostCentre } from './company-records';

@Component({
  selector: 'centrocusto-card',
  imports: [RecordCard, RecordScreen, RecordValue],
  template: `
    <record-card
      icon="account_balance_wallet"
      [recordScreen]="this"
      [heading]="isVisible('descricao') && content().centroCustos.descricao"
      [subheading]="isVisible('codigo') && content().centroCustos.id"
    >
      <record-value key="dataInicio" />
      <record-value key="dataFim" />
      <record-value key="percentagem" />
      <record-value key="estado" path="estadoDesc" />
    </record-card>
  `,
})
export class CentroCustoCard extends ReadCardBase<CostCentre> {}
