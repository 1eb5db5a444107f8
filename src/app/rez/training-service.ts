import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom, Subject, type Observable } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ConfigService } from '@core/config/config-service';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { nothingIfUnread, readRows, readValue, readWholeList } from '@core/http/read-reply';
import { replyTo, type ServerRow } from '@core/http/read-reply';
import { injectDialog } from '@core/inject-dialog';
import { keptPerPerson } from '@core/user-session';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { TrainingEvaluation } from './training-evaluation';
import type { EvaluationMode, TrainingEvaluationRecord } from './training-evaluation';

type Id = string | number;

const SUMMARY = 'rez_for_plan_json.get_rez_resum_action';

class Kept {
  training?: ServerRow;
  plan?: ServerRow;
  isTrainer = false;
  evaluations: TrainingEvaluation[] = [];
  previousRoute?: string;
  mode?: EvaluationMode;
}

/**
 * Training plans, actions, sessions and questionnaires. The instance in root is for an
 * organisation's own screens; the approvals have their own instance.
 */
@Injectable({ providedIn: 'root' })
export class TrainingService {
  readonly #http = inject(HttpApiService);
  readonly #auth = inject(AuthService);
  readonly #config = inject(ConfigService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #router = inject(Router);
  readonly #dialogs = injectDialog();
  readonly #kept = keptPerPerson(() => new Kept());
  readonly #tabs = new Subject<number>();
  readonly #plans = new Subject<ServerRow>();

  async getResumeAcoesByKey(candidateId: Id): Promise<ServerRow | undefined> {
    const request = this.#http.read(SUMMARY, { pv_id_act_cand: candidateId });
    return (await readRows<ServerRow>(request, 'ACTION_RESUME')).at(0);
  }

  /**
   * Gives an empty list after a refusal. Any other failure rejects: otherwise an approver would
   * think that there are no sessions.
   */
  getSessoes(actionId: Id): Promise<ServerRow[]> {
    const params = { pv_action_id: actionId };
    const request = this.#http.read('rez_for_inst_json.get_rez_for_inst_session', params);
    return readRows(request, 'SESSOES', { refusal: 'empty' });
  }

  // Public API: organisations' own screens use these.

  getPlanos(role: string): Promise<ServerRow[]> {
    return this.#listOrNone('get_rez_for_plan_plans', { pv_role: role }, 'PLANOS');
  }

  getAcoes(planId: Id, role: string): Promise<ServerRow[]> {
    const params = { pv_id_plan: planId, pv_role: role };
    return this.#listOrNone('get_rez_for_inst_action', params, 'ACOES');
  }

  getResumeAcoes(actionId: Id): Promise<unknown> {
    return readValue(this.#http.read(SUMMARY, { pv_action_id: actionId }), 'ACTION_RESUME');
  }

  getResumeEvalFormByKey(evaluationId: Id): Promise<ServerRow[]> {
    const params = { pv_evaluation_id: evaluationId };
    return readRows(this.#http.read('rez_eva_json.get_evaluation_info', params), 'Evaluation');
  }

  getResumeSsEmpByKey(sessionEmployeeId: Id): Promise<unknown> {
    const params = { pv_sessao_emp_id: sessionEmployeeId };
    const request = this.#http.read('rez_for_inst_json.get_rez_resum_ss_emp', params);
    return readValue(request, 'SS_EMP_RESUME');
  }

  /** Shows how far the questionnaires are, and goes to `route` once the user has chosen a mode. */
  async getAvaliacoes(evaluationId: Id, route: string): Promise<void> {
    const request = this.#http.read(this.#evaluationPath('', evaluationId));
    const records = await readWholeList<TrainingEvaluationRecord>(request).catch(nothingIfUnread);
    if (!records) return;
    const content = records.map((record) => new TrainingEvaluation(record));
    Object.assign(this.#kept(), { evaluations: content, previousRoute: this.#router.url });

    const { AvaliacaoDialog } = await import('./avaliacao-dialog');
    const dialog = this.#dialogs.open<unknown, EvaluationMode>(AvaliacaoDialog, {
      width: '60vw',
      data: { content },
    });
    const mode = await firstValueFrom(dialog.afterClosed());
    if (!mode) return;
    this.#kept().mode = mode;
    await this.#router.navigate([route]);
  }

  responderAvaliacao(
    evaluation: TrainingEvaluation,
    withForm: boolean,
    finish: boolean,
  ): Promise<ApiResponse> {
    const path = this.#evaluationPath('responder/', evaluation.id);
    return replyTo(this.#http.put(path, evaluation.toJsonData(withForm, finish), { write: true }));
  }

  /** The address that was open when `getAvaliacoes` showed its dialog. */
  getPrevRoute(): string | undefined {
    return this.#kept().previousRoute;
  }

  getAvaliacaoMode(): EvaluationMode | undefined {
    return this.#kept().mode;
  }

  tabChange(index: number): void {
    this.#tabs.next(index);
  }

  getTabChange(): Observable<number> {
    return this.#tabs.asObservable();
  }

  getSelectedAvaliacoes(): TrainingEvaluation[] {
    return this.#kept().evaluations;
  }

  getSelectedFormacao(): ServerRow | undefined {
    return this.#kept().training;
  }

  setSelectedFormacao(training: ServerRow | undefined): void {
    this.#kept().training = training;
  }

  isFormador(): boolean {
    return this.#kept().isTrainer;
  }

  setIsFormador(isTrainer: boolean): void {
    this.#kept().isTrainer = isTrainer;
  }

  setPlanoFormacao(plan: ServerRow): void {
    this.#kept().plan = plan;
    this.#plans.next(plan);
  }

  getPlanoFormacao(): Observable<ServerRow> {
    return this.#plans.asObservable();
  }

  getSelectedPlano(): ServerRow | undefined {
    return this.#kept().plan;
  }

  async #listOrNone(procedure: string, params: object, key: string): Promise<ServerRow[]> {
    const employee =
      this.#colleagues.getCurrentSelectedColaborador() || this.#auth.getAuthUser().userCode;
    const request = this.#http.read(`rez_for_plan_json.${procedure}`, {
      pv_cad_nre: employee,
      ...params,
    });
    return (await readRows<ServerRow>(request, key).catch(nothingIfUnread)) ?? [];
  }

  #evaluationPath(operation: string, id: Id): string {
    const api = this.#config.getConfigValue('api') ?? '';
    return `${api}rez/{client}/{source}/{lang}/avaliacoes/${operation}${encodeURIComponent(id)}`;
  }
}
