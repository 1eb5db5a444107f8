import { Component } from '@angular/core';
import { RecordCard } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import type { Team } from './team';

@Component({
  selector: 'equipa-card',
  imports: [RecordCard, RecordScreen, RecordValue],
  template: `
    <record-card
      icon="group"
      [recordScreen]="this"
      [heading]="isVisible('codigo') && (content().codigo.descricao || content().codigo.id)"
      [subheading]="isVisible('sigla') && content().sigla"
    >
      <record-value key="dataInicio" />
      <record-value key="dataFim" />
    </record-card>
  `,
})
export class EquipaCard extends ReadCardBase<Team> {}
