import { Component, inject, signal } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import type { Dayjs } from 'dayjs';
import { askedEarly } from '@core/asked-early';
import { UserAvatar } from '@core/auth/user-avatar';
import { HttpApiService } from '@core/http/http-api-service';
import { LoadState } from '@framework/screens/load-state';
import { ViewBase } from '@framework/screens/bases/view-base';
import type { ViewConfig } from '@framework/view-config/view-config';
import { TIME_MASK } from '@framework/values/date-formats';
import { KelNgDateService } from '@framework/dates/date-service';
import type { WorkflowHistoryEntry } from '../workflow-records';
import { WorkflowService } from '../workflow-service';

/** The dialog uses only `modelId`. Open it 500 px wide. */
export interface HistoricDialogData {
  mode?: 'EDIT';
  /** The process's id. */
  modelId: number | string;
  colaborador?: object;
  viewConfig?: ViewConfig;
}

type Step = WorkflowHistoryEntry & { data?: Dayjs };

/** The steps of one approval process, latest first. */
@Component({
  selector: 'historic',
  imports: [LoadState, MatButton, MatDialogModule, UserAvatar],
  templateUrl: './historic-dialog.html',
  styleUrl: './historic-dialog.scss',
})
export class HistoricDialogComponent extends ViewBase {
  readonly #server = inject(HttpApiService).getHttpServer();
  readonly #workflow = inject(WorkflowService);
  readonly #process = inject<HistoricDialogData>(MAT_DIALOG_DATA).modelId;
  #history!: Promise<WorkflowHistoryEntry[]>;

  protected readonly steps = signal<Step[]>([]);

  constructor() {
    super();
    this.viewName.set('FenwaHistory');
  }

  /** Requests the history now: it needn't wait for the view. */
  override beforeGetView(): void {
    super.beforeGetView();
    this.#history = askedEarly(this.#workflow.getHistorico(this.#process));
  }

  override setConfigurations(): void {
    void this.showWhenRead(this.#history, (history) =>
      this.steps.set(
        history
          .map((entry) => ({ ...entry, data: KelNgDateService.getDateMoment(entry.InsDate) }))
          .sort((a, b) => b.Order - a.Order),
      ),
    );
  }

  protected when({ data, InsDate }: Step): string {
    return data?.isValid() ? `${this.getDate(data)} ${data.format(TIME_MASK)}` : InsDate;
  }

  protected photo({ photoUrl }: Step): string {
    return photoUrl ? this.#server + photoUrl : '';
  }

  /** The step's visible, non-empty details, each with the key of its label. */
  protected facts(step: Step) {
    return Object.entries({
      labelUltimaAccao: step.LastAction,
      labelAutor: step.InsUsrName,
      labelObservacoes: step.InsComments,
      labelAtribuido: (step.Assigns || []).map(({ UserName }) => UserName).join(', '),
    })
      .filter(([key, value]) => value && this.isVisible(key))
      .map(([key, value]) => ({ key, value }));
  }
}
