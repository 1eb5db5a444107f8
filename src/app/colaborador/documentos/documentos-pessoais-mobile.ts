import { Component, inject, signal } from '@angular/core';
import { nothingIfUnread } from '@core/http/read-reply';
import { operationOf } from '@framework/screens/bases/call-service';
import type { RecordList } from '../bases/record-list';
import { RecordListTab } from '../record-tab/record-list-tab';
import { DocsPessoalCardMobile } from './docs-pessoal-card-mobile';
import { DocumentListTabBase } from './document-list-tab-base';
import type { DocumentType, PersonalDocument } from './document-records';
import { DocumentsService } from './documents-service';

@Component({
  selector: 'documentos-pessoais-mobile',
  imports: [DocsPessoalCardMobile, RecordListTab],
  template: `
    @if (isCard()) {
      <record-list-tab [tab]="this">
        <ng-template let-document>
          <docs-pessoal-card-mobile
            [card]="document"
            [oldCard]="document.old"
            [viewConfig]="viewConfig()"
          />
        </ng-template>
      </record-list-tab>
    }
  `,
})
export class DocumentosPessoaisMobile extends DocumentListTabBase<PersonalDocument> {
  override service = inject(DocumentsService);
  override prtFunc = operationOf(this.service, 'getDocumentosPrt');
  override getFunc = operationOf(this.service, 'getDocumentos');
  override keyFieldPrt = 'cdDocId';
  override keyFieldNormal = 'cdDocId';
  override changedFieldPrt = 'numero';
  override changedFieldNormal = 'numero';
  override tabName = 'FenwaColaborador_documentos';

  readonly tiposDocumento = signal<RecordList<DocumentType> | undefined>(undefined);
  readonly docTypesLoaded = signal(false);

  override beforeGet(): void {
    super.beforeGet();
    void this.#readTypes();
  }

  /** Only organisations' own screens use the types, so the documents don't wait for them. */
  async #readTypes(): Promise<void> {
    this.docTypesLoaded.set(false);
    const types = await this.service.getTiposDocumentos(this.getParam).catch(nothingIfUnread);
    this.tiposDocumento.set(types);
    this.docTypesLoaded.set(!!types);
  }
}
