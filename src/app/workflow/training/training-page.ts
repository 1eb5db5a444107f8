import { Component, computed, inject } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { TrainingService } from '@app/rez/training-service';
import { HttpApiService } from '@core/http/http-api-service';
import { asRows, type ServerRow } from '@core/http/read-reply';
import { injectDialog } from '@core/inject-dialog';
import { ViewField } from '@framework/fields/view-field/view-field';
import { operationOf } from '@framework/screens/bases/call-service';
import type { WorkflowUser } from '@shell/workflow/workflow-records';
import { DetailState } from '../approval/detail-state';
import { SideCards } from '../approval/side-cards';
import { SideList } from '../approval/side-list';
import { UserLine } from '../approval/user-line';
import { shownDay } from '../approval/shown-day';
import { UserListDialog, type UserListDialogData } from '../approval/user-list-dialog';
import { WorkflowDetailBase } from '../approval/workflow-detail-base';
import { FormacaoCard } from '../cards/formacao-card';

/** The cards at the top, with two values each: `{ view key of the label: field of the record }`. */
const SHEETS = [
  { data_inicio: 'START_DATE', data_fim: 'END_DATE' },
  { area: 'AREA_NAME', plano: 'PLAN_NAME' },
  { entidade_formadora: 'ENT_FORMADORA', empresa: 'COMPANY_NAME' },
  { metodologia: 'METHOD_NAME', duracao: 'HORAS' },
].map((sheet) => Object.entries(sheet).map(([key, field]) => ({ key, field })));

const TRAINERS_SHOWN = 2;

/** The training action that an employee applies for, and its sessions. */
@Component({
  selector: 'detalhe-formacao-mobile',
  imports: [DetailState, FormacaoCard, MatIcon, MatIconButton, SideCards, UserLine, ViewField],
  templateUrl: './training-page.html',
  styleUrl: './training-page.scss',
})
export class TrainingApprovalDetail extends WorkflowDetailBase<ServerRow, ServerRow[]> {
  readonly #server = inject(HttpApiService).getHttpServer();
  readonly #dialogs = injectDialog();

  override service = inject(TrainingService);
  override prtFunc = operationOf(this.service, 'getResumeAcoesByKey');
  override getFunc = operationOf(this.service, 'getSessoes');
  override paramField = 'ID';
  override extraViewNames = ['FenwafluxosDeTrabalhoMainRezSessoesRec'];

  protected readonly sheets = SHEETS;
  protected readonly shownDay = shownDay;
  protected readonly sessions = new SideList(() => this.start());
  protected readonly trainers = computed(
    () => asRows<WorkflowUser>(this.contentPrt()?.['FORMERS']) ?? [],
  );
  protected readonly firstTrainers = computed(() => this.trainers().slice(0, TRAINERS_SHOWN));
  protected readonly hasMoreTrainers = computed(() => this.trainers().length > TRAINERS_SHOWN);

  constructor() {
    super();
    this.viewName.set('FenwafluxosDeTrabalhoMainRezDetalheAccao');
  }

  override callGetViewMethod(actionId: unknown): Promise<ServerRow[]> {
    return this.sessions.read(super.callGetViewMethod(actionId) as Promise<ServerRow[]>);
  }

  openDialog(trainers: WorkflowUser[]): void {
    const data: UserListDialogData = {
      mode: 'EDIT',
      Assigns: trainers,
      viewConfig: this.viewConfig(),
      titleKey: 'formadores',
    };
    this.#dialogs.open(UserListDialog, { data });
  }

  getFoto(path?: string): string {
    return path ? this.#server + path : '';
  }
}
