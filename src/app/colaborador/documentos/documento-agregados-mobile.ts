import { Component, computed, inject, signal } from '@angular/core';
import { nothingIfUnread } from '@core/http/read-reply';
import { operationOf } from '@framework/screens/bases/call-service';
import { LoadState } from '@framework/screens/load-state';
import type { HouseholdMemberList } from '../agregados/household-member';
import { HouseholdService } from '../agregados/household-service';
import { ReadListTab } from '../record-tab/read-list-tab';
import { DocsAgregadosCardMobile } from './docs-agregados-card-mobile';
import { DocumentListTabBase } from './document-list-tab-base';
import type { HouseholdDocument } from './document-records';
import { DocumentsService } from './documents-service';

@Component({
  selector: 'documento-agregados-mobile',
  imports: [DocsAgregadosCardMobile, LoadState, ReadListTab],
  template: `
    @if (!isLoaded()) {
      <load-state [page]="this" />
    } @else if (isCard()) {
      <read-list-tab [tab]="this" [records]="documents()">
        <ng-template let-document>
          <docs-agregados-card-mobile
            [card]="document"
            [oldCard]="document.old"
            [agregados]="agregados()"
            [colaborador]="getParam"
            [viewConfig]="viewConfig()"
            (onRefresh)="onRefresh($event)"
          />
        </ng-template>
      </read-list-tab>
    }
  `,
})
export class DocumentoAgregadosMobile extends DocumentListTabBase<HouseholdDocument> {
  readonly #household = inject(HouseholdService);
  readonly #householdAnswered = signal(false);

  override service = inject(DocumentsService);
  override prtFunc = operationOf(this.service, 'getDocumentosAgregadosPrt');
  override getFunc = operationOf(this.service, 'getDocumentosAgregados');
  override keyFieldPrt = 'cdDocId';
  override keyFieldNormal = 'cdDocId';
  override changedFieldPrt = 'cdAgregado';
  override changedFieldNormal = 'cdAgregado';
  override tabName = 'FenwaColaborador_documentosAgregados';

  /** The current household, read once for all cards. Undefined if it can't be read. */
  readonly agregados = signal<HouseholdMemberList | undefined>(undefined);
  readonly isLoaded = computed(() => this.loaded() && this.#householdAnswered());

  /** The documents whose cards show. If there are none, the tab can say so. */
  protected readonly documents = computed(() =>
    this.contentEdit()?.listaVisivel.filter((document) => !document.isOutside(this.agregados())),
  );

  override childInit(): void {
    super.childInit();
    void this.#readHousehold();
  }

  async #readHousehold(): Promise<void> {
    this.agregados.set(await this.#household.getAgregados(this.getParam).catch(nothingIfUnread));
    this.#householdAnswered.set(true);
  }
}
