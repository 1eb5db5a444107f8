import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { AuthService } from '@core/auth/auth-service';
import { injectTellSave } from '@core/http/save-result';
import { injectDialog } from '@core/inject-dialog';
import { ViewField } from '@framework/fields/view-field/view-field';
import { RecordCard, type CardAction } from '@framework/records/record-card';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import { formatMoney } from '@framework/values/money';
import { asText } from '@framework/values/texts';
import { HistoricDialogComponent } from '@shell/workflow/historic/historic-dialog';
import { ActionQuestion } from '@shell/workflow/submission/action-question';
import { ExpensesService } from '../expenses-service';
import { StateValue } from '../state-value';
import { AdvanceCancelDialog } from './advance-cancel-dialog';
import { AdvanceService } from './advance-service';
import type { AdvancementRecord } from './advancement';

/** One cash advance, with its history, its documents and the way to withdraw it. */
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
  readonly #auth = inject(AuthService);
  readonly #question = inject(ActionQuestion);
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
      ['menuCancelar', 'cancel', advance.WFM_STATUS === 'PEN', () => void this.#askToCancel()],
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

  async #askToCancel(): Promise<void> {
    if (this.#cancelling) return;
    const data = { viewConfig: this.viewConfig(), advance: this.advancement() };
    const id = asText(this.advancement().ID);
    const about = [`advance ${id}`];
    const reason = await this.#question.askIn(AdvanceCancelDialog, data, about);
    if (reason === undefined) return;

    this.#cancelling = true;
    const result = await this.#advances.setCancelAdvan(id, reason);
    this.#cancelling = false;
    this.#tell(result);
    if (result.status > 0) this.#question.forgetComments(about);
    // If the session was lost, the list can't be read again before the user signs in.
    if (!this.#lifetime.destroyed && !this.#auth.held()) this.onRefresh.emit(true);
  }
}
