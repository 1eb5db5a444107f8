import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { injectTellSave } from '@core/http/save-result';
import { injectDialog } from '@core/inject-dialog';
import { ViewField } from '@framework/fields/view-field/view-field';
import { RecordCard, type CardAction } from '@framework/records/record-card';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import { formatMoney } from '@framework/values/money';
import { asText } from '@framework/values/texts';
import { HistoricDialogComponent } from '@shell/workflow/historic/historic-dialog';
import type { SubmissionResult } from '@shell/workflow/submission/submission-dialog';
import { ExpensesService } from '../expenses-service';
import { StateValue } from '../state-value';
import { AdvanceCancelDialog } from './advance-cancel-dialog';
import { AdvanceService } from './advance-service';
import type { AdvancementRecord } from './advancement';

/** One advance, with its history, its papers and the way to withdraw it. */
@Component({
  selector: 'advancement-card',
  imports: [RecordCard, StateValue, ViewField],
  template: `
    @let advance = advancement();
    <record-card
      icon="all_inbox"
      [heading]="advance.REFERENCE"
      [subheading]="subtitle()"
      [actions]="actions()"
    >
      <div class="pairs">
        <view-field
          [label]="getLabel('labelDivision')"
          [value]="advance.DIVISION && advance.DIVISION_DESC"
        />
        <view-field [label]="getLabel('labelDataBegin')" [value]="advance.DATE_ADV" />
        <view-field [label]="getLabel('labelDataEnd')" [value]="advance.DATE_ADV_END" />
        <state-value
          [label]="labelText('labelEstado')"
          [state]="advance.WFM_STATUS"
          [text]="advance.STATUS_MEANING"
        />
      </div>
    </record-card>
  `,
  styleUrl: './advancement-card.scss',
})
export class AdvancementCard extends ReadCardBase<undefined> {
  readonly advancement = input.required<AdvancementRecord>();
  readonly onRefresh = output<true>();
  readonly onPrint = output<AdvancementRecord>();
  readonly onDocument = output<AdvancementRecord>();

  readonly #expenses = inject(ExpensesService);
  readonly #advances = inject(AdvanceService);
  readonly #lifetime = inject(DestroyRef);
  readonly #dialog = injectDialog();
  readonly #tell = injectTellSave();
  #cancelling = false;

  protected readonly subtitle = computed(() => {
    const { ID_EXP_ITEMS, VALUE, CURRENCY } = this.advancement();
    const type = this.#expenses.getParams()?.find(({ id }) => asText(id) === asText(ID_EXP_ITEMS));
    return `${type?.description ?? ''} ${formatMoney(VALUE, this.#expenses.getMoedaById(CURRENCY))}`;
  });

  protected readonly actions = computed((): CardAction[] => {
    const advance = this.advancement();
    const { WFM_INS_MDL_ID, HEADERLINK, REPORTLINK } = advance;
    const entries = [
      ['menuHistory', 'history', WFM_INS_MDL_ID, () => this.#showHistory()],
      ['menuDoc', 'description', HEADERLINK, () => this.onDocument.emit(advance)],
      ['menuPrint', 'print', REPORTLINK, () => this.onPrint.emit(advance)],
      ['menuCancelar', 'cancel', advance.WFM_STATUS === 'PEN', () => this.#askToCancel()],
    ] as const;
    return entries
      .filter(([key, , offered]) => offered && this.getLabel(key))
      .map(([key, icon, , run]) => ({ label: this.labelText(key), icon, run }));
  });

  #showHistory(): void {
    const modelId = this.advancement().WFM_INS_MDL_ID;
    const data = { mode: 'EDIT', modelId, viewConfig: this.viewConfig() };
    this.#dialog.open(HistoricDialogComponent, { width: '500px', data });
  }

  #askToCancel(): void {
    if (this.#cancelling) return;
    const data = { viewConfig: this.viewConfig(), advance: this.advancement() };
    this.#dialog
      .open<unknown, SubmissionResult>(AdvanceCancelDialog, { data })
      .afterClosed()
      .subscribe((answer) => answer?.status === 1 && void this.#cancel(answer.observacoes));
  }

  async #cancel(reason: string): Promise<void> {
    this.#cancelling = true;
    this.#tell(await this.#advances.setCancelAdvan(asText(this.advancement().ID), reason));
    this.#cancelling = false;
    if (!this.#lifetime.destroyed) this.onRefresh.emit(true);
  }
}
