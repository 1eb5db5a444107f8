import { Component, input } from '@angular/core';
import { RecordCard } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { CardBase } from '@framework/screens/bases/card-base';
import type { HouseholdMemberList } from '../agregados/household-member';
import type { HouseholdDocument } from './document-records';

/**
 * A household member's document. The card's title is the member's name, or the document type while
 * the name is unknown.
 */
@Component({
  selector: 'docs-agregados-card-mobile',
  imports: [RecordCard, RecordScreen, RecordValue],
  template: `
    @if (workFlow() || !card().isOutside(agregados())) {
      @let type = isVisible('tipoDocumento') && card().tipoDocumento?.descricao;
      @let member = memberName();
      <record-card
        icon="insert_drive_file"
        [recordScreen]="this"
        [heading]="member ? isVisible('agregado') && member : type"
        [subheading]="member ? type : isVisible('numero') && card().numero"
        [pending]="oldCard()"
      >
        @if (member) {
          <record-value key="numero" />
        }
        <record-value key="validade" />
        <record-value key="dataEmissao" />
        <record-value key="entidade" />
      </record-card>
    }
  `,
})
export class DocsAgregadosCardMobile extends CardBase<HouseholdDocument> {
  /** The current household. Undefined in an approval, and if it can't be read. */
  readonly agregados = input<HouseholdMemberList>();

  override childInit(): void {
    this.card().agregado ??= this.card().memberIn(this.agregados())?.clone();
  }

  /** Not a `computed` signal, which would miss the member that an approval adds later. */
  protected memberName(): string {
    const document = this.card();
    return (document.agregado ?? document.memberIn(this.agregados()))?.nome ?? '';
  }
}
