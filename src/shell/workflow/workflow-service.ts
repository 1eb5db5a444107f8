import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, Subject, type Observable } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { isRefusal, type ApiResponse, type ReadRequestOptions } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { injectLostRead, isWorthRetrying } from '@core/lost-read';
import { signalPerPerson } from '@core/user-session';
import type { WfmDocument } from '@framework/files/wfm-document';
import { KelNgDateService } from '@framework/dates/date-service';
import {
  asRows,
  firstIn,
  nothingIfUnread,
  readRows,
  replyTo,
  rowsIn,
  valueIn,
  type ServerRequest,
  type ServerRow,
} from '@core/http/read-reply';
import type {
  FinishedProcess,
  WorkflowAction,
  WorkflowActionReply,
  WorkflowActivity,
  WorkflowActivityType,
  WorkflowDetailKey,
  WorkflowHistoryEntry,
  WorkflowModel,
  WorkflowProcess,
} from './workflow-records';

type Id = number | string;
type Reply<T> = Observable<ApiResponse<T>>;

const NONE_IF_REFUSED = { refusal: 'empty' } as const;

/**
 * Calls the server's procedures for approvals. After a failed call, most reads give `undefined` or
 * an empty list. But the inbox and the history fail with a `ReadFailure`, unless the server has
 * refused the call: then they're empty. An area that provides this service has its own selection.
 */
@Injectable({ providedIn: 'root' })
export class WorkflowService {
  readonly #http = inject(HttpApiService);
  readonly #auth = inject(AuthService);
  readonly #retryCountIf = injectLostRead(() => this.actualizaNumActivities());

  readonly #selectedModel = signalPerPerson<WorkflowModel | undefined>(() => undefined);
  readonly #selectedActivityType = signalPerPerson<WorkflowActivityType | undefined>(
    () => undefined,
  );
  readonly #selectedActivity = signalPerPerson<WorkflowActivity | undefined>(() => undefined);

  /**
   * Emits an action on an expense report. The report's page first rejects the marked lines, then
   * sends the action.
   */
  readonly rejectLinesSubject = new Subject<WorkflowAction>();

  getModelosObs(): Observable<WorkflowModel[]> {
    return this.#pendingModels().pipe(rowsOrNone<WorkflowModel>('models'));
  }

  getActivityTypes(model: WorkflowModel) {
    return rowsOrNothing<WorkflowActivityType>(this.#activityTypes(model), 'activities');
  }

  getActivityTypesObs(model: WorkflowModel): Observable<WorkflowActivityType[]> {
    return this.#activityTypes(model).pipe(rowsOrNone<WorkflowActivityType>('activities'));
  }

  async getActivities(type: WorkflowActivityType): Promise<WorkflowActivity[]> {
    const reply = this.#activities(type);
    const activities = await readRows<WorkflowActivity>(reply, 'ins_activities', NONE_IF_REFUSED);
    return activities.map((activity) => ({ ...activity, actions: asRows(activity.actions) ?? [] }));
  }

  /**
   * The ids of the activities that wait at this step, or `undefined` if they can't be read. Shows
   * no error.
   */
  async getWaitingIds(type: WorkflowActivityType): Promise<Set<string> | undefined> {
    const read = readRows<WorkflowActivity>(
      this.#activities(type, { quiet: true }),
      'ins_activities',
    );
    const activities = await read.catch(nothingIfUnread);
    return activities && new Set(activities.map(({ id }) => String(id)));
  }

  async getHistorico(id: Id, options?: ReadRequestOptions): Promise<WorkflowHistoryEntry[]> {
    const reply = this.#read('get_wfm_proc_historic', { pv_ins_mdl_id: id }, options);
    const steps = await readRows<WorkflowHistoryEntry>(reply, 'Historic', NONE_IF_REFUSED);
    return steps.map((step) => ({ ...step, Assigns: asRows(step.Assigns) ?? [] }));
  }

  /** Counts the pending activities anew, for the top bar's badge. */
  async actualizaNumActivities(): Promise<ApiResponse> {
    const asker = this.#userId;
    const path = 'wfui_service_json.get_wfui_info';
    const request = this.#http.get<{ ActPend?: number }>(path, {}, { write: false });
    const reply = await firstValueFrom(request);
    const isCounted = isRefusal(reply) || (reply.status > 0 && !reply.withoutEnvelope);
    const actPend = reply.message[0]?.ActPend || 0;
    // If the user has changed since, this isn't their count.
    if (asker !== this.#userId) return reply;
    if (isCounted) this.#auth.updateAuthUser({ actPend });
    this.#retryCountIf(isWorthRetrying(reply) || !!reply.withoutEnvelope);
    return reply;
  }

  /** Takes the n-th action on the n-th activity. */
  setWfInsActivitiesActions(actions?: Id[], activities?: Id[], comments = '') {
    if (!actions?.length || !activities?.length) return Promise.reject();
    const reply = this.#http.get(
      'wfui_service_json.set_wfm_actions',
      {
        parr_id_actions: actions,
        parr_id_ins_act: activities,
        pn_login_id: this.#userId,
        pv_ins_comments: comments,
      },
      { write: true },
    );
    // The caller checks `data.result`. After a failure, `message[0]` is a text and has none.
    return replyTo(reply).then(({ message }) => message[0] as WorkflowActionReply | undefined);
  }

  /** The last entry of the process's history; empty when there is none, or it can't be read. */
  async getDetalhes(key: WorkflowDetailKey): Promise<Partial<WorkflowHistoryEntry>> {
    const [insModel] = key.split(':');
    const steps = await this.getHistorico(Number(insModel)).catch(nothingIfUnread);
    const last = steps?.at(-1);
    return last ? { ...last, insModel } : {};
  }

  async getDetalhesEspecificos(key: WorkflowDetailKey): Promise<string> {
    return key.split(':')[1];
  }

  getSelectedModel() {
    return this.#selectedModel();
  }

  setSelectedModel(model: WorkflowModel | undefined): void {
    this.#selectedModel.set(model);
  }

  getSelectedActivityType() {
    return this.#selectedActivityType();
  }

  setSelectedActivityType(type: WorkflowActivityType | undefined): void {
    this.#selectedActivityType.set(type);
  }

  getSelectedActivity() {
    return this.#selectedActivity();
  }

  setSelectedActivity(activity: WorkflowActivity | undefined): void {
    this.#selectedActivity.set(activity);
  }

  get #userId() {
    return this.#auth.getAuthUser().userId;
  }

  #read<T>(procedure: string, params?: object, options?: ReadRequestOptions): Reply<T> {
    return this.#http.read<T>(`wfui_service_json.${procedure}`, params, options);
  }

  #activities(type: WorkflowActivityType, options?: ReadRequestOptions): Reply<unknown> {
    const params = {
      pv_login_id: this.#userId,
      pv_wfm_model_id: type.id_model,
      pv_wfm_act_id: type.id,
      pv_id: type.user_id || '',
    };
    // The capital S is the server's.
    return this.#http.read('wfui_Service_json.get_wfm_ins_activ_pen_user', params, options);
  }

  #pendingModels(): Reply<{ models?: WorkflowModel[] }> {
    return this.#read('get_wfm_models_pen_user', { pn_login_id: this.#userId });
  }

  #activityTypes(model: WorkflowModel): Reply<{ activities?: WorkflowActivityType[] }> {
    return this.#read('get_wfm_activities_pen_user', {
      pn_login_id: this.#userId,
      pn_wfm_model_id: model.id,
    });
  }

  // Public API: organisations' own screens use these.

  getModelos() {
    return rowsOrNothing<WorkflowModel>(this.#pendingModels(), 'models');
  }

  async getProcessosCorrentes(model: WorkflowModel): Promise<WorkflowProcess[]> {
    const reply = this.#read('get_own_wfm_current_processes', {
      pv_login_id: this.#userId,
      pv_wfm_model_id: model.id,
      pv_id: model.user_id || '',
    });
    return (await rowsOrNothing<WorkflowProcess>(reply, 'ins_activities')) ?? [];
  }

  async getFinalizados(loginId: Id, model: WorkflowModel | undefined, status: string) {
    if (!model) return [];
    const reply = this.#read('get_own_wfm_finished_processes', {
      pv_login_id: loginId,
      pv_wfm_model_id: model.id,
      pv_wfm_status: status,
    });
    return rowsOrNothing<WorkflowProcess>(reply, 'ins_activities');
  }

  /** The statuses in which a process can end. */
  getFilters() {
    const reply = this.#http.read('vormi_domains_json.get_domain_values', {
      pv_domain_name: 'WFUI_ACT_FINISHED_STATUS',
      pv_version: '2',
    });
    return unlessFailed(reply, (good) => ({
      ...firstIn(good),
      values: rowsIn<{ value: string }>(good, 'values'),
    }));
  }

  /** The user's finished processes of every status, oldest first. */
  async getProcessosTerminados(model: WorkflowModel): Promise<FinishedProcess[]> {
    const statuses = (await this.getFilters())?.values || [];
    const lists = statuses.map(async ({ value: status }) => {
      const processes = await this.getFinalizados(this.#userId, model, status).catch(() => []);
      return (processes || []).map((process) => ({
        ...process,
        status,
        orderid: KelNgDateService.getDateStaticCustom(process.date, 'YYYYMMDDHHmm'),
      }));
    });
    return (await Promise.all(lists)).flat().sort((a, b) => a.orderid.localeCompare(b.orderid));
  }

  getModelosFluxos() {
    return rowsOrNothing<WorkflowModel>(this.getModelosFluxosObs(), 'models');
  }

  getModelosFluxosObs() {
    return this.#ownModels('C');
  }

  getModelosFluxosFinalizados() {
    return rowsOrNothing<WorkflowModel>(this.getModelosFluxosFinalizadosObs(), 'models');
  }

  getModelosFluxosFinalizadosObs() {
    return this.#ownModels('F');
  }

  getWfmDocuments(id: Id) {
    const reply = this.#read('get_wfm_proc_documents', {
      pv_ins_mdl_id: id,
    });
    return rowsOrNothing<WfmDocument>(reply, 'documents');
  }

  getDynamicWfAttributes(modelId: Id) {
    const reply = this.#read('get_wfm_mdl_attrs_view', {
      pv_mdl_id: modelId,
    });
    return unlessFailed(reply, (good) => valueIn(good, 'view') as ServerRow | undefined);
  }

  /** The models of the user's current or finished processes. */
  #ownModels(what: 'C' | 'F'): Reply<{ models?: WorkflowModel[] }> {
    return this.#read('get_all_wfm_models', {
      pv_login_id: this.#userId,
      pv_type: 'M',
      pv_what: what,
    });
  }
}

/** Resolves to `undefined` after a failed call. Rejects if a successful reply can't be read. */
async function unlessFailed<R>(request: ServerRequest, read: (good: ApiResponse) => R) {
  const reply = await replyTo(request);
  return reply.status > 0 ? read(reply) : undefined;
}

function rowsOrNothing<T>(request: ServerRequest, key: string): Promise<T[] | undefined> {
  return unlessFailed(request, (good) => rowsIn<T>(good, key));
}

function rowsOrNone<T>(key: string) {
  return map((reply: ApiResponse) => rowsIn<T>(reply, key, NONE_IF_REFUSED));
}
