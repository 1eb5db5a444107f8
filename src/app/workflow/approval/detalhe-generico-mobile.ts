import { Component, computed, inject, signal, type OnInit } from '@angular/core';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { Router, RouterOutlet } from '@angular/router';
import type { Dayjs } from 'dayjs';
import { filter, merge } from 'rxjs';
import { askedEarly } from '@core/asked-early';
import { ownTexts } from '@core/config/own-texts';
import { ChangedElsewhere } from '@core/changed-elsewhere';
import { HttpApiService } from '@core/http/http-api-service';
import { nothingIfUnread } from '@core/http/read-reply';
import { Writes } from '@core/http/writes';
import { injectDialog } from '@core/inject-dialog';
import { returnsLate } from '@core/returns-late';
import { KelNgDateService } from '@framework/dates/date-service';
import { ViewField } from '@framework/fields/view-field/view-field';
import { KelNgUiFileService } from '@framework/files/file-service';
import { KelNgUiFileButtonMobile } from '@framework/files/mobile/file-button-mobile';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ButtonNote } from '@framework/frame/fab/button-note';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { ViewBase } from '@framework/screens/bases/view-base';
import { injectGoBack } from '@framework/screens/inject-go-back';
import { LoadState } from '@framework/screens/load-state';
import { UnreadList } from '@framework/screens/unread-list';
import { whenStored } from '@framework/screens/when-stored';
import type {
  WorkflowAction,
  WorkflowActivity,
  WorkflowHistoryEntry,
  WorkflowUser,
} from '@shell/workflow/workflow-records';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { detailRouteOf, EXPENSE_REPORT_CODE } from '../approval-model-code';
import { Decisions, isQueued, offeredActions } from '../decisions';
import { openHistory } from '@shell/workflow/historic/open-history';
import { ACTIVITIES_ADDRESS, injectAreaCrumb } from '../workflow-places';
import { requesterOf } from './requester';
import { UserLine } from './user-line';
import { UserListDialog, type UserListDialogData } from './user-list-dialog';
import { APPROVAL_VIEW, WorkflowDetailBase } from './workflow-detail-base';

type Header = Partial<WorkflowHistoryEntry> & { data?: Dayjs };

/**
 * The approval screen. It shows a request's latest step and, below it, the page for that kind of
 * request. Here the approver decides.
 */
@Component({
  selector: 'detalhe-generico-mobile',
  imports: [
    ButtonNote,
    KelNgUiFileButtonMobile,
    LoadState,
    MatButton,
    MatIcon,
    MatIconButton,
    RouterOutlet,
    UnreadList,
    UserLine,
    ViewField,
  ],
  templateUrl: './detalhe-generico-mobile.html',
  styleUrl: './detalhe-generico-mobile.scss',
})
export class DetalheGenericoMobile extends ViewBase implements OnInit {
  readonly #workflow = inject(WorkflowService);
  readonly #decisions = inject(Decisions);
  readonly #files = inject(KelNgUiFileService);
  readonly #http = inject(HttpApiService);
  readonly #server = this.#http.getHttpServer();
  readonly #router = inject(Router);
  readonly #toolbar = inject(ToolbarService);
  readonly #dialog = injectDialog();
  readonly #showAreaCrumb = injectAreaCrumb();
  readonly voltar = injectGoBack(ACTIVITIES_ADDRESS);
  #history!: Promise<WorkflowHistoryEntry[]>;

  override paramNames = ['pv_cad_nre'];
  override paramValues = [inject(KelColaboradorService).getCurrentSelectedColaborador()];

  readonly actividade = this.#workflow.getSelectedActivity();
  readonly hasView = signal(false);
  /** The component in the router outlet: the page for this kind of request, if there is one. */
  protected readonly page = signal<unknown>(undefined);
  readonly #steps = signal<WorkflowHistoryEntry[]>([]);
  protected readonly requester = computed(() => {
    const page = this.page();
    const record = page instanceof WorkflowDetailBase && page.contentPrt();
    return requesterOf(this.actividade?.user_key ?? '', this.#steps(), record);
  });
  /** The request's latest step. Empty if there is no history, or if it could not be read. */
  readonly header = signal<Header>({});
  protected readonly stepReadFailed = signal(false);
  protected readonly stepReadFailedText = ownTexts({
    pt: 'Não foi possível carregar o último passo do pedido nem as observações.',
    en: "The request's last step and its comments couldn't be loaded.",
  });

  protected readonly queued = !!this.actividade && isQueued(this.actividade);
  protected readonly when = computed(() => {
    const { data, InsDate } = this.header();
    if (!data?.isValid()) return InsDate;
    return `${KelNgDateService.getDateStr(data)} ${KelNgDateService.getTimeStr(data)}`;
  });
  protected readonly assignees = computed(() => this.header().Assigns ?? []);
  /** The name of the latest step. If there is none, the name of this kind of request. */
  protected readonly title = computed(
    () => this.header().Activity || this.#workflow.getSelectedModel()?.name,
  );

  constructor() {
    super();
    this.viewName.set(APPROVAL_VIEW);
    // Don't read again after the approver's own write: a changed card updates itself, and a
    // decision closes the page. But the write makes `ChangedElsewhere` forget what the page has
    // read. So after a write, read everything when the user next returns after some minutes.
    const hasWritten = inject(Writes).watch();
    whenStored(
      () => this.#workflow.getSelectedActivity() && this.ngOnInit(),
      merge(inject(ChangedElsewhere).found, returnsLate().pipe(filter(hasWritten))),
    );
  }

  override ngOnInit(): void {
    if (!this.actividade) return this.voltar();
    // Clears the cached documents, since the request may have been amended after they were read.
    void this.#files.getWfmDocuments('');
    this.#askForHistory(this.actividade);
    super.ngOnInit();
  }

  override setConfigurations(): void {
    this.hasView.set(true);
    this.#showAreaCrumb();
    this.#toolbar.setHeaderLocation({
      name: this.labelText('N2'),
      route: this.#router.url,
      group: this.viewName(),
      order: 3,
    });
    void this.#leaveOnceDecided();
    void this.showWhenRead(this.#showLatestStep(), () => {});
  }

  protected readStepAgain(): void {
    if (!this.actividade) return;
    this.stepReadFailed.set(false);
    this.#askForHistory(this.actividade);
    void this.#showLatestStep();
  }

  override configFab(): void {
    this.configMenuItems();
  }

  configMenuItems(): void {
    const items = this.#actions().map((action) => ({ label: action.label, elem: action }));
    if (!items.length) return this.resetFab();
    this.fabService.take(this, {
      name: this.getLabel('fab'),
      icon: 'swap_horiz',
      visible: 'isFabVisible',
      menu: { items, choose: 'doAction', disabled: 'defaultDisableMenuItemFunction' },
    });
  }

  isFabVisible(): boolean {
    const isReady = this.loaded() && this.#isRequestShown() && !this.whyHeld();
    return this.isVisible('fab') && this.#actions().length > 0 && isReady;
  }

  defaultDisableMenuItemFunction(): boolean {
    return false;
  }

  async doAction(action: WorkflowAction): Promise<void> {
    const [activity, viewConfig] = [this.actividade, this.viewConfig()];
    if (!activity || !viewConfig) return;
    activity.user_name = this.requester().UserName;
    // The expense report's page sends the decision itself, since it must send the rejected lines
    // first.
    if (activity.code_model === EXPENSE_REPORT_CODE) {
      return this.#workflow.rejectLinesSubject.next(action);
    }
    const decisions = [{ activity, action }];
    const comment = await this.unlessOvertaken(this.#decisions.ask(decisions, viewConfig));
    if (comment === undefined) return;

    const returnIfOpen = this.ifStillCurrent(() => this.voltar());
    const successText = this.labelText('submitSuccessMsg');
    await this.#decisions.send(decisions, comment, successText, this.#steps());
    void this.#workflow.actualizaNumActivities();
    returnIfOpen();
  }

  openHistorico(): void {
    openHistory(this.#dialog, this.actividade?.id_ins_model ?? '', this.viewConfig());
  }

  openDialog(Assigns: WorkflowUser[]): void {
    const data: UserListDialogData = { mode: 'EDIT', Assigns, viewConfig: this.viewConfig() };
    this.#dialog.open(UserListDialog, { data });
  }

  getFoto(path?: string): string {
    return path ? this.#server + path : '';
  }

  protected whyHeld(): string {
    return this.actividade ? this.#decisions.whyHeld(this.actividade) : '';
  }

  /**
   * If a decision was already being sent when the page opened, waits for it, and leaves the page if
   * it's accepted.
   */
  async #leaveOnceDecided(): Promise<void> {
    if (this.actividade) await this.unlessOvertaken(this.#decisions.whenFree(this.actividade));
    if (!this.#workflow.getSelectedActivity()) this.voltar();
  }

  async #showLatestStep(): Promise<void> {
    const steps = await this.unlessOvertaken(this.#history.catch(nothingIfUnread));
    const step = steps?.at(-1);
    this.stepReadFailed.set(!steps);
    this.#steps.set(steps ?? []);
    this.header.set({ ...step, data: KelNgDateService.getDateMoment(step?.InsDate) });
  }

  #isRequestShown(): boolean {
    const page = this.page();
    if (page instanceof WorkflowDetailBase) return page.isShown();
    return !detailRouteOf(this.actividade?.code_model);
  }

  #askForHistory({ id_ins_model }: WorkflowActivity): void {
    this.#history = askedEarly(this.#workflow.getHistorico(id_ins_model));
  }

  #actions(): WorkflowAction[] {
    return this.actividade ? offeredActions(this.actividade) : [];
  }
}
