import { Component } from '@angular/core';
import { RecordCard, type CardAction } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { CardBase } from '@framework/screens/bases/card-base';
import { AgregadoAddDialog } from './agregado-add-dialog';
import { AgregadoRemoveDialog } from './agregado-remove-dialog';
import type { HouseholdMember } from './household-member';

@Component({
  selector: 'agregado-card',
  imports: [RecordCard, RecordScreen, RecordValue],
  templateUrl: './agregado-card.html',
})
export class AgregadoCard extends CardBase<HouseholdMember> {
  override addComponent = AgregadoAddDialog;
  override removeComponent = AgregadoRemoveDialog;

  protected readonly actions: CardAction[] = [
    { key: 'menuEditar', icon: 'edit', run: () => this.openEditDialog({ width: '600px' }) },
    { key: 'menuRemover', icon: 'remove_circle', run: () => this.openRemoveDialog() },
  ];
}
