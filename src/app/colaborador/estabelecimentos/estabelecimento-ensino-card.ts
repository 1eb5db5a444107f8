import { Component } from '@angular/core';
import { RecordCard, type CardAction } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { CardBase } from '@framework/screens/bases/card-base';
import { EstabelecimentoAddDialog } from './estabelecimento-add-dialog';
import { EstabelecimentoRemoveDialog } from './estabelecimento-remove-dialog';
import type { SchoolRecord } from './school-record';

@Component({
  selector: 'estabelecimentoEnsino-card',
  imports: [RecordCard, RecordScreen, RecordValue],
  template: `
    <record-card
      icon="school"
      [recordScreen]="this"
      [heading]="isVisible('estabelecimento') && card().estabelecimento?.desc"
      [apart]="getDate(card().dataInicio)"
      [pending]="oldCard()"
      [actions]="mayChange() ? actions : []"
    >
      <record-value key="dataInicio" />
      <record-value key="dataFim" />
    </record-card>
  `,
})
export class EstabelecimentoEnsinoCard extends CardBase<SchoolRecord> {
  override addComponent = EstabelecimentoAddDialog;
  override removeComponent = EstabelecimentoRemoveDialog;

  protected readonly actions: CardAction[] = [
    { key: 'menuEditar', icon: 'edit', run: () => this.openEditDialog() },
  ];
}
