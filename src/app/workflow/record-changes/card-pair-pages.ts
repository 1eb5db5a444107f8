import { ChangeDetectorRef, Component, computed, Directive, inject, signal } from '@angular/core';
import { AgregadoCard } from '@app/colaborador/agregados/agregado-card';
import type { HouseholdMember } from '@app/colaborador/agregados/household-member';
import { HouseholdService } from '@app/colaborador/agregados/household-service';
import { DocsAgregadosCardMobile } from '@app/colaborador/documentos/docs-agregados-card-mobile';
import type { HouseholdDocument } from '@app/colaborador/documentos/document-records';
import { DocumentsService } from '@app/colaborador/documentos/documents-service';
import { EstabelecimentoEnsinoCard } from '@app/colaborador/estabelecimentos/estabelecimento-ensino-card';
import type { SchoolRecord } from '@app/colaborador/estabelecimentos/school-record';
import { SchoolsService } from '@app/colaborador/estabelecimentos/schools-service';
import { ownTexts } from '@core/config/own-texts';
import { nothingIfUnread } from '@core/http/read-reply';
import { ButtonNote } from '@framework/frame/fab/button-note';
import { RecordCards } from '@framework/records/record-cards';
import { operationOf } from '@framework/screens/bases/call-service';
import { UnreadList } from '@framework/screens/unread-list';
import { asText } from '@framework/values/texts';
import { DetailState } from '../approval/detail-state';
import { WorkflowDetailBase } from '../approval/workflow-detail-base';

const REMOVALS = ['PRT_APROV_DEL_AGREGADOS', 'PRT_APROV_REM_DOCUMENTOS'];

/**
 * The base of pages about a change to one item of a list. They show the current item, if there is
 * one, and then the proposed one. For a removal, they show only the item to be removed.
 */
@Directive()
abstract class CardPairPage<T extends object> extends WorkflowDetailBase<T> {
  readonly #removal = ownTexts({ pt: 'Remoção por aprovar', en: 'Removal awaiting approval' });

  /**
   * The cards that the page shows. An `oldCard`, even an empty one, gives its card the badge of a
   * pending change.
   */
  protected readonly pair = computed(() => {
    const [current, proposed] = [this.contentNormal(), this.contentPrt()];
    const cards = this.#isRemoval()
      ? [{ card: current ?? proposed, oldCard: {} as T }]
      : [
          { card: current, oldCard: undefined },
          { card: proposed, oldCard: {} as T },
        ];
    return cards.flatMap(({ card, oldCard }) => (card ? { card, oldCard } : []));
  });

  override afterGetView(): void {
    if (!this.#isRemoval()) return;
    const badge = { label: this.#removal(), visible: true };
    this.viewConfig.update((config) => config && { ...config, view: { ...config.view, badge } });
  }

  #isRemoval(): boolean {
    return REMOVALS.includes(this.actividade?.code_model ?? '');
  }
}

@Component({
  selector: 'detalhe-enderecos',
  imports: [AgregadoCard, DetailState, RecordCards],
  template: `
    @if (loaded()) {
      <record-cards [empty]="false">
        @for (item of pair(); track item.card) {
          <agregado-card
            [card]="item.card"
            [oldCard]="item.oldCard"
            [viewConfig]="viewConfig()"
            [workFlow]="true"
          />
        }
      </record-cards>
    } @else {
      <detail-state [page]="this" />
    }
  `,
  host: { 'data-page': 'household' },
})
export class HouseholdApprovalDetail extends CardPairPage<HouseholdMember> {
  override service = inject(HouseholdService);
  override prtFunc = operationOf(this.service, 'getAgregadosPrtByKey');
  override getFunc = operationOf(this.service, 'getAgregados');
  override paramField = 'cadNre';
  override filterBy = 'cdAgregado';

  constructor() {
    super();
    this.viewName.set('FenwaColaborador_agregados');
  }
}

@Component({
  selector: 'detalhe-enderecos',
  imports: [ButtonNote, DetailState, DocsAgregadosCardMobile, RecordCards, UnreadList],
  template: `
    @if (loaded()) {
      <button-note [text]="isNaming() ? memberTexts().naming : ''" />
      @if (memberReadFailed()) {
        <unread-list [text]="memberTexts().readFailed" (again)="nameMember()" />
      }
      <record-cards [empty]="false">
        @for (item of pair(); track item.card) {
          <docs-agregados-card-mobile
            [card]="item.card"
            [oldCard]="item.oldCard"
            [viewConfig]="viewConfig()"
            [workFlow]="true"
          />
        }
      </record-cards>
    } @else {
      <detail-state [page]="this" />
    }
  `,
  host: { 'data-page': 'documents' },
})
export class DocumentsApprovalDetail extends CardPairPage<HouseholdDocument> {
  readonly #household = inject(HouseholdService);
  readonly #redraw = inject(ChangeDetectorRef);

  protected readonly isNaming = signal(false);
  protected readonly memberReadFailed = signal(false);
  protected readonly memberTexts = ownTexts({
    pt: {
      naming: 'A carregar os dados do familiar…',
      readFailed: 'Não foi possível saber de que familiar é o documento.',
    },
    en: {
      naming: "Loading the family member's details…",
      readFailed: "We can't tell which family member the document belongs to.",
    },
  });

  override service = inject(DocumentsService);
  override prtFunc = operationOf(this.service, 'getDocumentosAgregadosPrtByKey');
  override getFunc = operationOf(this.service, 'getDocumentosAll');
  override extraParamFields = ['nre'];
  override paramField = 'cadNre';
  override filterBy = 'cdDocId';

  constructor() {
    super();
    this.viewName.set('FenwaColaborador_documentosAgregados');
  }

  override getAditionalParameters(): string {
    return this.contentPrt()?.cdAgregado ? 'A' : 'C';
  }

  /**
   * Compares the member too: `cdDocId` is only the document's type, and two children may have one
   * of the same type.
   */
  override filterFunction(item: HouseholdDocument): boolean {
    const member = asText(this.contentPrt()?.cdAgregado);
    return super.filterFunction(item) && (!member || asText(item.cdAgregado) === member);
  }

  override afterGet(): void {
    void this.nameMember();
    void super.afterGet();
  }

  override isShown(): boolean {
    return super.isShown() && !this.isNaming();
  }

  protected async nameMember(): Promise<void> {
    const pending = this.contentPrt();
    this.memberReadFailed.set(false);
    this.isNaming.set(!!pending?.cdAgregado);
    if (!pending?.cdAgregado) return;
    const member = await this.unlessOvertaken(
      this.#household
        .getAgregadoByCdAgregado(pending.nre || pending.cadNre, pending.cdAgregado)
        .then((found) => found ?? null)
        .catch(nothingIfUnread),
    );
    this.isNaming.set(false);
    // Null: the household was read, and has no such member.
    this.memberReadFailed.set(member === undefined);
    if (!member) return;
    for (const { card } of this.pair()) card.agregado = member.clone();
    // The cards' records were changed in place, which no signal reports.
    this.#redraw.markForCheck();
  }
}

@Component({
  selector: 'detalhe-estabEnsino',
  imports: [DetailState, EstabelecimentoEnsinoCard, RecordCards],
  template: `
    @if (loaded()) {
      <record-cards [empty]="false">
        @for (item of pair(); track item.card) {
          <estabelecimentoEnsino-card
            [card]="item.card"
            [oldCard]="item.oldCard"
            [viewConfig]="viewConfig()"
            [workFlow]="true"
          />
        }
      </record-cards>
    } @else {
      <detail-state [page]="this" />
    }
  `,
})
export class SchoolApprovalDetail extends CardPairPage<SchoolRecord> {
  override service = inject(SchoolsService);
  override prtFunc = operationOf(this.service, 'getEstabelecimentosEnsinoPrtByKey');
  override getFunc = operationOf(this.service, 'getEstabelecimentosEnsino');
  override paramField = 'nre';
  override filterBy = 'id';

  constructor() {
    super();
    this.viewName.set('FenwaColaborador_EstabelecimentosEnsino');
  }

  override filterFunction({ id }: SchoolRecord): boolean {
    const changed = asText(this.contentPrt()?.initialId);
    return !!changed && asText(id) === changed;
  }
}
