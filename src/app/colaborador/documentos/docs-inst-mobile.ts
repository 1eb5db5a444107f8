import { Component, inject, input } from '@angular/core';
import { GrowingList } from '@framework/records/growing-list';
import { MoreCards } from '@framework/records/more-cards';
import { operationOf } from '@framework/screens/bases/call-service';
import { ReadListTab } from '../record-tab/read-list-tab';
import { DocsInstCardMobile } from './docs-inst-card-mobile';
import { DocumentListTabBase } from './document-list-tab-base';
import type { InstitutionalDocument } from './document-records';
import { InstitutionalDocumentsService } from './institutional-documents-service';

const CARDS_AT_ONCE = 30;

/**
 * Lists the organisation's documents or, with `showCadDocs`, those that are kept on the employee's
 * record as proofs.
 */
@Component({
  selector: 'docs-inst-mobile',
  imports: [DocsInstCardMobile, MoreCards, ReadListTab],
  template: `
    @if (isCard()) {
      <read-list-tab [tab]="this" [records]="cards.visible()">
        <ng-template let-document>
          <docs-inst-card-mobile [card]="document" [viewConfig]="viewConfig()" />
        </ng-template>
      </read-list-tab>
      @if (loaded()) {
        <more-cards [list]="cards" />
      }
    }
  `,
})
export class DocsInstMobile extends DocumentListTabBase<InstitutionalDocument> {
  readonly #documents = inject(InstitutionalDocumentsService);

  readonly showCadDocs = input(false);

  override service = { getDocumentos: () => this.#documents.getDocumentos(this.showCadDocs()) };
  override getFunc = operationOf(this.service, 'getDocumentos');
  override usePrt = false;

  /** If there are no documents, the server may send a row without an id. */
  protected readonly cards = new GrowingList(() => {
    const documents = this.contentEdit()?.lista ?? [];
    return documents[0]?.id ? documents : [];
  }, CARDS_AT_ONCE);
}
