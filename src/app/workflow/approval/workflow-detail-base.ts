import { Directive, inject, signal, type OnInit } from '@angular/core';
import { askedEarly } from '@core/asked-early';
import { callService, type OperationName } from '@framework/screens/bases/call-service';
import { FailedState } from '@framework/screens/bases/failed-state';
import { ScreenBase } from '@framework/screens/bases/screen-base';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import type { ViewConfig, ViewMode } from '@framework/view-config/view-config';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import type { WorkflowActivity, WorkflowDetailKey } from '@shell/workflow/workflow-records';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { Decisions } from '../decisions';
import { isChanged, shownValue, type ValuePath } from './changed-values';

export const APPROVAL_VIEW = 'FenwafluxosDeTrabalhoMain_DetalhefluxosDeTrabalho';

export function detailKeyOf({ id_ins_model, itmKey }: WorkflowActivity): WorkflowDetailKey {
  return `${id_ins_model}:${itmKey}`;
}

/**
 * The base of the pages below the approval screen. They show what a request is about: the pending
 * record, and the current record that it would change. A page names its views and the operations
 * that read the records. Each start ends with `loaded`, `nothingFound` or `error`; `detail-state`
 * renders the last two.
 */
@Directive()
export abstract class WorkflowDetailBase<Pending = unknown, Current = Pending>
  extends ScreenBase
  implements OnInit
{
  protected readonly workflowService = inject(WorkflowService);
  protected readonly decisions = inject(Decisions);
  readonly #views = inject(KelNgViewConfigService);
  readonly #failed = new FailedState();
  #pendingAhead?: Promise<unknown>;

  commonViewName = APPROVAL_VIEW;
  /** Further views, which are merged after the common view and `viewName`. */
  extraViewNames: string[] = [];
  /**
   * The service whose `prtFunc` reads the pending record, and whose `getFunc` reads the current
   * one.
   */
  service?: object;
  prtFunc = '' as OperationName;
  getFunc = '' as OperationName;
  usePrt = true;
  /** The pending record's field that contains the key of the current one. */
  paramField = '';
  /** Fields that are tried before `paramField`. */
  extraParamFields: string[] = [];
  /**
   * If `getFunc` gives a list, the current record is the one that has the pending record's value in
   * this field.
   */
  filterBy = '';
  valueTranslator: Record<string, ValuePath> = {};

  actividade?: WorkflowActivity;
  /** The activity's `itmKey`. */
  dataFromParameters = '';
  getParam = '';

  readonly contentPrt = signal<Pending | undefined>(undefined);
  readonly contentNormal = signal<Current | undefined>(undefined);
  readonly loading = signal(false);
  readonly hasView = signal(false);
  readonly error = this.#failed.error;
  /** There is no such request, for example because somebody else has already decided on it. */
  readonly nothingFound = signal(false);

  ngOnInit(): void {
    void this.start();
  }

  /** May run again after a failure. */
  start(): Promise<void> {
    this.beginRun();
    for (const state of [this.loaded, this.loading, this.error, this.nothingFound])
      state.set(false);
    const activity = this.workflowService.getSelectedActivity();
    return this.unlessOvertaken(activity ? this.decisions.whenFree(activity) : Promise.resolve())
      .then(() => this.getParameters())
      .catch((failure) => this.handleError(failure));
  }

  /** Whether the page shows the request. As long as it doesn't, the approver can't decide. */
  isShown(): boolean {
    return this.loaded();
  }

  getParameters(): Promise<void> {
    this.actividade = this.workflowService.getSelectedActivity();
    return this.getServiceParameters();
  }

  async getServiceParameters(): Promise<void> {
    if (!this.actividade) return this.showNothingFound();
    this.dataFromParameters = await this.unlessOvertaken(
      this.workflowService.getDetalhesEspecificos(detailKeyOf(this.actividade)),
    );
    return this.afterGetRouteParameters();
  }

  afterGetRouteParameters(): Promise<void> {
    this.getParam = this.dataFromParameters;
    return this.loadAllViewsConfig();
  }

  async loadAllViewsConfig(): Promise<void> {
    this.childConfigView();
    if (this.usePrt) this.#pendingAhead = askedEarly(this.#readPending(this.getParam));
    const loads = [this.commonViewName, this.viewName(), ...this.extraViewNames]
      .filter(Boolean)
      .map((name) => this.#views.loadInterface(name, this.paramNames, this.paramValues));
    const views = await this.unlessOvertaken(Promise.all(loads));
    // Without one of its views the page would show half a request.
    if (!views.every((view) => !!view)) return this.handleError();
    this.viewConfig.set(merged(views));
    this.buildSpec();
    this.afterGetView();
    this.hasView.set(true);
    await this.get(this.getParam);
  }

  childConfigView(): void {}

  afterGetView(): void {}

  async get(key: unknown): Promise<void> {
    await (this.usePrt ? this.getPrt(key) : this.getView(key));
  }

  async getPrt(key: unknown): Promise<void> {
    if (this.loading()) return;
    this.beforeGet();
    const read = this.#pendingAhead ?? this.#readPending(key);
    this.#pendingAhead = undefined;
    const answer = await this.unlessOvertaken(read);
    if (isFailureText(answer)) return this.handleError();
    const list = listIn(answer);
    const pending = (list ? list[0] : answer) as Pending;
    if (!this.isPending(pending)) return this.showNothingFound();
    this.contentPrt.set(pending);
    const fields = [...this.extraParamFields, this.paramField];
    await this.getView(fields.map((field) => fieldOf(pending, field)).find((key) => asText(key)));
  }

  /** Reads the current record. `PendingOnlyPage` skips this, as it has none. */
  getView(key: unknown): Promise<void> | void {
    return this.unlessOvertaken(this.callGetViewMethod(key)).then((answer) => {
      if (isFailureText(answer)) return this.handleError();
      const list = listIn(answer) as Current[] | undefined;
      const current = list
        ? list.find((item) => !this.filterBy || this.filterFunction(item))
        : (answer as Current);
      if (current) this.contentNormal.set(current);
      return this.afterGet();
    });
  }

  callGetViewMethod(key: unknown): Promise<unknown> {
    const extra = this.getAditionalParameters();
    return callService(this.service, this.getFunc, key, ...(extra === undefined ? [] : [extra]));
  }

  getAditionalParameters(): unknown {
    return undefined;
  }

  filterFunction(item: Current): boolean {
    const [current, pending] = [item, this.contentPrt()].map((it) => fieldOf(it, this.filterBy));
    return asText(current) === asText(pending);
  }

  beforeGet(): void {
    this.loading.set(true);
    this.loaded.set(false);
  }

  /**
   * To read more before the page shows, override this and return a promise. If that rejects, the
   * page shows an error.
   */
  afterGet(): Promise<void> | void {
    this.loaded.set(true);
    this.loading.set(false);
    this.error.set(false);
  }

  handleError(failure?: unknown): void {
    this.loading.set(false);
    this.#failed.fail(failure);
  }

  errorText(): string {
    return this.#failed.text(this.viewConfig(), this.#failed.readFailedText());
  }

  getLabel(key: string | readonly string[]): string {
    if (typeof key === 'string') return this.formSpec()?.getLabel(key) || '';
    return key.map((one) => `${this.getLabel(one)} `).join('');
  }

  getValue(path: ValuePath, pending = false): unknown {
    return shownValue(pending ? this.contentPrt() : this.contentNormal(), path);
  }

  getOldValue(field: string): unknown {
    return this.getValue(this.valueTranslator[field] ?? field, false);
  }

  getNewValue(field: string): unknown {
    return this.getValue(this.valueTranslator[field] ?? field, true);
  }

  /** Whether the request changes this field. The view's own flag is `formSpec().isVisible`. */
  isVisible(field: string): boolean {
    return isChanged(this.getOldValue(field), this.getNewValue(field));
  }

  /** The keys of the fields that the request changes, in the view's order. */
  getFields(): string[] {
    return Object.keys(this.viewConfig()?.view ?? {}).filter((key) => this.isVisible(key));
  }

  /** Whether the read has found a request. An empty record or list means that there is none. */
  protected isPending(record: Pending): boolean {
    return !!record && Object.keys(record).length > 0;
  }

  protected showNothingFound(): void {
    this.loading.set(false);
    this.nothingFound.set(true);
  }

  #readPending(key: unknown): Promise<unknown> {
    return callService(this.service, this.prtFunc, key);
  }
}

/**
 * Merges the views. If several have the same key, the last one's entry counts, at the first one's
 * position.
 */
function merged(views: ViewConfig[]): ViewConfig {
  const mapOf = (mode: ViewMode) => Object.assign({}, ...views.map((view) => view[mode]));
  return { view: mapOf('view'), edit: mapOf('edit'), insert: mapOf('insert') };
}

function listIn(answer: unknown): unknown[] | undefined {
  const list = fieldOf(answer, 'lista');
  return Array.isArray(list) ? list : undefined;
}

/** After a failed call, some operations give its error text in place of a record. */
function isFailureText(answer: unknown): boolean {
  return typeof answer === 'string' && answer !== '';
}
