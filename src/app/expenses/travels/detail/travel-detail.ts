import { Component, computed, inject, signal, type OnInit } from '@angular/core';
import { FormControl } from '@angular/forms';
import { firstValueFrom } from 'rxjs';
import { askedEarly } from '@core/asked-early';
import { nothingIfUnread } from '@core/http/read-reply';
import { KelNgUiFileUploadMobile } from '@framework/files/mobile/file-upload-mobile';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { RecordCard } from '@framework/records/record-card';
import { RecordCards } from '@framework/records/record-cards';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ViewBase } from '@framework/screens/bases/view-base';
import { injectGoBack } from '@framework/screens/inject-go-back';
import { LoadState } from '@framework/screens/load-state';
import { formatMoney } from '@framework/values/money';
import { BackButton } from '../../back-button';
import { ExpensesService, TRAVEL_DETAIL_VERSION } from '../../expenses-service';
import { hasDocuments, type TravelRecord } from '../travel-rows';
import type { TravelLineRecord } from '../travel-rows';
import type { TravelDisplacementRecord } from '../travel-part-rows';
import { TravelService } from '../travel-service';
import { DisplacementRecordCard, RequestsCard } from './detail-cards';

interface TravelParts {
  displacements: TravelDisplacementRecord[];
  lines: TravelLineRecord[];
  documents?: FormControl<File[] | null>;
}

/**
 * Shows one travel, without any parts that could not be read. On its own route it shows the
 * selected travel. If it gets one as `content`, it's a panel of another screen and has no back
 * button.
 */
@Component({
  selector: 'app-viagens-detalhes-mobile',
  imports: [
    BackButton,
    DisplacementRecordCard,
    KelNgUiFileUploadMobile,
    LoadState,
    RecordCard,
    RecordCards,
    RecordScreen,
    RecordValue,
    RequestsCard,
  ],
  templateUrl: './travel-detail.html',
  styleUrl: './travel-detail.scss',
})
export class TravelDetail extends ViewBase<TravelRecord> implements OnInit {
  readonly #expenses = inject(ExpensesService);
  readonly #travels = inject(TravelService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly goBack = injectGoBack();
  #read!: Promise<TravelParts>;

  protected isPanel = false;
  protected readonly parts = signal<TravelParts>({ displacements: [], lines: [] });
  protected readonly advanceType = computed(
    () => this.#expenses.getParamType(this.content().ADV_EXP_ITEMS)?.description,
  );
  protected readonly advanceAmount = computed(() => {
    const { ADV_VALUE, ADV_CURRENCY } = this.content();
    return formatMoney(ADV_VALUE, this.#expenses.getMoedaById(ADV_CURRENCY));
  });
  protected readonly period = computed(() => {
    const { D_START, H_START, D_END, H_END } = this.content();
    const moment = (...parts: unknown[]) => parts.filter(Boolean).join(' - ');
    return { start: moment(D_START, H_START), end: moment(D_END, H_END) };
  });

  constructor() {
    super();
    this.viewName.set('FenwaExpensesViagensDetalheMobile');
  }

  override ngOnInit(): void {
    this.isPanel = !!this.content();
    if (!this.isPanel) {
      this.#colleagues.hideColabAutocompleteVisble();
      const travel = this.#travels.getSelectedTravel();
      if (!travel || !this.#expenses.isVersionAct(TRAVEL_DETAIL_VERSION)) return this.goBack();
      this.content.set(travel);
    }
    super.ngOnInit();
  }

  override beforeGetView(): void {
    super.beforeGetView();
    void this.#expenses.currencies().catch(nothingIfUnread);
    void this.#expenses.advanceTypes().catch(nothingIfUnread);
    this.#read = askedEarly(this.#readParts(this.content()));
  }

  override setConfigurations(): void {
    void this.showWhenRead(this.#read, (parts) => this.parts.set(parts));
  }

  async #readParts(travel: TravelRecord): Promise<TravelParts> {
    const header = this.#travels.isPlanning() ? travel.HEADER_ID : '';
    const [displacements, lines, files] = await Promise.all([
      firstValueFrom(this.#travels.getDeslocacoesViagen(travel.ID), { defaultValue: [] }),
      firstValueFrom(this.#travels.getDespesasViagen(travel.ID, header), { defaultValue: [] }),
      hasDocuments(travel) ? this.#readDocuments(travel.ID) : [],
    ]);
    return { displacements, lines, documents: files.length ? new FormControl(files) : undefined };
  }

  async #readDocuments(travelId: string): Promise<File[]> {
    const rows = await this.#travels.getAttachments(travelId).catch(nothingIfUnread);
    return firstValueFrom(this.#travels.getAttachmentsFilesMobile(rows ?? []));
  }
}
