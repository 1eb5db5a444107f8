import { Component, input } from '@angular/core';
import { valueAt } from '@framework/pipes/value-at';
import { RecordCard } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import type { DynamicAttribute } from './dynamic-attribute';

/**
 * The view's keys don't match what they control: `valor` shows or hides the name, and `linha` the
 * value. Organisations' views rely on this.
 */
@Component({
  selector: 'app-atributo-card',
  imports: [RecordCard, RecordScreen, RecordValue],
  template: `
    <record-card
      icon="attach_money"
      [recordScreen]="this"
      [heading]="isVisible('valor') && atributo().nomeAtributo"
      [subheading]="isVisible('linha') && valueAndLine()"
    >
      <record-value key="dataCriacao" />
      <record-value key="dtFim" />
      <record-value key="codSituacao" />
      <record-value key="descSituacao" />
      <record-value key="descHasProc" path="descProc" />
      <record-value key="obs" />
    </record-card>
  `,
})
export class AtributoCard extends ReadCardBase<unknown> {
  readonly atributo = input.required<DynamicAttribute>();

  override getValue(path: string): unknown {
    return valueAt(path, this.atributo());
  }

  protected valueAndLine(): string {
    const { valor, descLinha } = this.atributo();
    return [valor, this.isVisible('descLinha') && descLinha].filter(Boolean).join(' - ');
  }
}
