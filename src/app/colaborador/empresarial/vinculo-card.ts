import { Component } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { RecordCard } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import type { Contract } from './company-records';

@Component({
  selector: 'vinculo-card',
  imports: [RecordCard, RecordScreen, RecordValue],
  template: `
    <record-card
      icon="library_books"
      badgeState="current"
      [class.mostRecent]="isInForce()"
      [recordScreen]="this"
      [heading]="isVisible('tipoContrato') && content().tipoContrato.descricao"
      [subheading]="isVisible('vinculo') && getLabel('vinculo')"
      [badge]="isInForce() && inForce()"
    >
      <record-value key="dataInicio" elapsed />
      <record-value key="dataFim" elapsed />
      <record-value key="continuoRenovacao" path="continuo.descricao" />
    </record-card>
  `,
})
export class VinculoCard extends ReadCardBase<Contract> {
  protected readonly inForce = ownTexts({ pt: 'Em vigor', en: 'Current' });

  protected isInForce(): boolean {
    return this.content().estado.id === 'A';
  }
}
