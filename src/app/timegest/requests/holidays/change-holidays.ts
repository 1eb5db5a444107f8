import { Component, inject, signal } from '@angular/core';
import { nothingIfUnread } from '@core/http/read-reply';
import { followStart } from '@framework/records/follow-answer';
import { operationOf } from '@framework/screens/bases/call-service';
import { CardDialogBase, type CardDialogData } from '@framework/screens/bases/card-dialog-base';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';
import { RequestCalls } from '../frame/request-calls';
import { ROW_PIECES } from '../frame/request-row';
import { toDay } from '../frame/request-rows';
import { HolidayChange } from './holiday-requests';
import { HolidaysService } from './holidays-service';

// Public API: organisations' own screens use these.

export interface ChangeHolidaysData extends CardDialogData<HolidayChange> {
  /** The period of holidays to give up. */
  dataIniHol?: unknown;
  dataFimHol?: unknown;
}

/** A dialog that swaps a whole period of holidays for another. */
@Component({
  selector: 'change-holidays',
  imports: [DialogFrame, ROW_PIECES],
  template: `
    <dialog-frame
      [heading]="loaded() && getLabel('Titulo')"
      [loading]="lists() === 'loading'"
      [busy]="submitting()"
      [cancelLabel]="lists() === 'read' && getLabel('cancelBtn')"
      [confirmLabel]="lists() === 'read' && getLabel('confirmBtn')"
      [canConfirm]="temAlteracoes()"
      [heldBack]="heldBack()"
      (cancelled)="close()"
      (confirmed)="update()"
    >
      @if (lists() === 'read') {
        <request-row [recordScreen]="this">
          <div class="kel-pair">
            <request-field key="diaIniFerias" type="date" />
            <request-field key="diaFimFerias" type="date" notBefore="diaIniFerias" />
          </div>
          <div class="kel-pair">
            <request-field key="diaIniSubstituicao" type="date" startAt="diaIniFerias" />
            <request-field
              key="diaFimSubstituicao"
              type="date"
              notBefore="diaIniSubstituicao"
              startAt="diaIniFerias"
            />
          </div>
        </request-row>
      }
    </dialog-frame>
  `,
})
export class ChangeHolidays extends CardDialogBase<HolidayChange> {
  override service = inject(HolidaysService);
  override updateFunc = operationOf(this.service, 'trocaFerias');
  override type = HolidayChange;

  protected readonly lists = signal<'loading' | 'read' | 'failed'>('loading');

  readonly #calls = inject(RequestCalls);

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_changeFerias');
  }

  override async start(): Promise<void> {
    this.data.viewConfig = await this.loadView();
    await super.start();
  }

  override setFormDefaultValues(): void {
    const { card, dataIniHol, dataFimHol }: ChangeHolidaysData = this.data;
    card.cadNre = this.#calls.employee();
    if (dataIniHol) card.diaIniFerias = toDay(dataIniHol);
    if (dataFimHol) card.diaFimFerias = toDay(dataFimHol);
    void this.#readLists();
    super.setFormDefaultValues();
    const { controls } = this.form();
    followStart(controls['diaIniFerias'], controls['diaFimFerias']);
    followStart(controls['diaIniSubstituicao'], controls['diaFimSubstituicao']);
  }

  async #readLists(): Promise<void> {
    await this.service.loadDiasUteis().catch(nothingIfUnread);
    const holidays = await this.service.loadHolidaysJson().catch(nothingIfUnread);
    this.lists.set(holidays ? 'read' : 'failed');
  }
}
