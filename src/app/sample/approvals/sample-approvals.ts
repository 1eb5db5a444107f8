import { Component, inject, signal } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { firstValueFrom } from 'rxjs';
import { UserAvatar } from '@core/auth/user-avatar';
import { HttpApiService } from '@core/http/http-api-service';
import { injectDialog } from '@core/inject-dialog';
import { LONG_MESSAGE_MS, MessageBar } from '@core/message-bar/message-bar';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { ViewBase } from '@framework/screens/bases/view-base';
import { HistoricDialogComponent } from '@shell/workflow/historic/historic-dialog';
import {
  SubmissionDialogComponent,
  type SubmissionResult,
} from '@shell/workflow/submission/submission-dialog';
import type {
  WorkflowAction,
  WorkflowActivity,
  WorkflowModel,
} from '@shell/workflow/workflow-records';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { nothingIfUnread } from '@core/http/read-reply';

type PendingRequest = WorkflowActivity & { title: string };

/** What waits for the user's approval, with the two dialogs that act on a process. */
@Component({
  selector: 'app-sample-approvals',
  imports: [KelNgUiPreloader, MatButton, UserAvatar],
  templateUrl: './sample-approvals.html',
  styleUrl: './sample-approvals.scss',
})
export class SampleApprovals extends ViewBase {
  readonly #workflow = inject(WorkflowService);
  readonly #bar = inject(MessageBar);
  readonly #dialog = injectDialog();

  protected readonly server = inject(HttpApiService).getHttpServer();
  /** The list is unset after a failed read. */
  protected readonly requests = signal<PendingRequest[] | undefined>(undefined);

  constructor() {
    super();
    this.viewName.set('FenwaAmostras_aprovacoes');
  }

  override setConfigurations(): void {
    void this.#read();
  }

  protected showHistory({ id_ins_model: modelId }: PendingRequest): void {
    this.#dialog.open(HistoricDialogComponent, { width: '500px', data: { modelId } });
  }

  protected async decide(request: PendingRequest, { id, label }: WorkflowAction): Promise<void> {
    const question = this.#dialog.open<unknown, SubmissionResult>(SubmissionDialogComponent, {
      data: { viewConfig: this.viewConfig(), action: label, nregistos: 1 },
    });
    const answer = await firstValueFrom(question.afterClosed());
    if (answer?.status !== 1) return;

    this.loaded.set(false);
    const reply = await this.#workflow.setWfInsActivitiesActions(
      [id],
      [request.id],
      answer.observacoes,
    );
    if (reply?.data?.result === '1') {
      this.#bar.show({ message: this.labelText('submitSuccessMsg'), status: 1 }, LONG_MESSAGE_MS);
    }
    await this.#read();
  }

  async #read(): Promise<void> {
    void this.#workflow.actualizaNumActivities();
    const models = await this.#workflow.getModelos().catch(nothingIfUnread);
    const lists =
      models &&
      (await Promise.all(models.map((model) => this.#requestsOf(model))).catch(nothingIfUnread));
    this.requests.set(lists?.flat());
    this.loaded.set(true);
  }

  async #requestsOf(model: WorkflowModel): Promise<PendingRequest[]> {
    const types = (await this.#workflow.getActivityTypes(model)) ?? [];
    const lists = await Promise.all(types.map((type) => this.#workflow.getActivities(type)));
    return lists.flat().map((activity) => ({ ...activity, title: model.name }));
  }
}
