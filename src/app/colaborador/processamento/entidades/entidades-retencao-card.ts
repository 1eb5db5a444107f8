import { Component } from '@angular/core';
import { RecordCard } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { CardBase } from '@framework/screens/bases/card-base';
import type { WithholdingEntity } from './withholding-entity';

@Component({
  selector: 'entidades-retencao-card',
  imports: [RecordCard, RecordScreen, RecordValue],
  template: `
    <record-card
      icon="account_balance"
      [recordScreen]="this"
      [heading]="isVisible('entidade') && card().entidade.descricao"
      [subheading]="isVisible('regime') && card().regime.descricao"
    >
      <record-value key="codigoEntidade" />
      <record-value key="numInscricao" path="numeroInscricao" />
      <record-value key="dataInicio" />
      <record-value key="dataFim" />
    </record-card>
  `,
})
export class EntidadesRetencaoCard extends CardBase<WithholdingEntity> {}
