import { Directive, inject, signal, type OnInit } from '@angular/core';
import { Router } from '@angular/router';
import { AuthService } from '@core/auth/auth-service';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { Writes } from '@core/http/writes';
import { LONG_MESSAGE_MS, MessageBar } from '@core/message-bar/message-bar';
import { KelFwFormSpecBuilder } from '@framework/view-config/form-spec-builder';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { KelTabManagerService } from '@framework/frame/tabs/tab-manager-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { callService, type OperationName } from './call-service';
import { cloneOf } from '@framework/values/clone-of';
import { fieldOf } from '@framework/values/field-of';
import { FieldRulesBase } from './field-rules-base';
import { FailedState } from './failed-state';
import { whenStored } from '../when-stored';

/** "V" shows the record, "I" its edit form. */
export type PageMode = 'V' | 'I';

/**
 * A screen that reads one record and the change to it that waits for approval. Most are no page of
 * their own, but a tab of one.
 */
@Directive()
export abstract class PageBase<T = unknown> extends FieldRulesBase implements OnInit {
  protected readonly KelFabService = inject(KelFabService);
  protected readonly kelFwFormSpecBuilder = inject(KelFwFormSpecBuilder);
  protected readonly snackBarNotify = inject(MessageBar);
  protected readonly kelFwAuthService = inject(AuthService);
  protected readonly kelTabManagerService = inject(KelTabManagerService);
  protected readonly KelNgViewConfigService = inject(KelNgViewConfigService);
  protected readonly config = inject(ConfigService);
  protected readonly router = inject(Router);
  protected readonly toolbarService = inject(ToolbarService);

  /** Has the operations `prtFunc` and `getFunc`, which take `getParam`. */
  service?: object;
  getParam?: unknown;
  prtFunc = 'getPrt' as OperationName;
  getFunc = 'get' as OperationName;
  usePrt = true;
  /** Filled in the pending record exactly when there is a pending change. */
  oldContentFieldName?: string;
  /** Its view id, by which the tabs around it know it too. */
  tabName?: string;

  /** What the screen shows and edits: the pending change if there is one. */
  readonly contentEdit = signal<T | undefined>(undefined);
  /** The current record, beside a pending change. */
  readonly oldContent = signal<T | undefined>(undefined);
  readonly viewMode = signal<PageMode>('V');
  readonly viewEdit = signal(false);
  readonly loading = signal(false);
  readonly #writes = inject(Writes);
  readonly #failed = new FailedState();
  readonly error = this.#failed.error;
  readonly #generalText = ownTexts({
    pt: 'Ocorreu um erro, por favor actualize a página!',
    en: 'Something went wrong. Reload the page.',
  });

  readonly #ahead = new Map<string, { param: unknown; reply: Promise<T> }>();
  readonly #stored = whenStored(() => {
    // `latest` repeats the read under way by itself.
    if (this.loading()) return;
    this.#ahead.clear();
    // An open form keeps what was typed: reading mode then shows what has arrived.
    if (this.viewMode() === 'V' && this.viewConfig()) void this.get(this.getParam);
  });

  ngOnInit(): void {
    void this.start();
  }

  async start(): Promise<void> {
    this.error.set(false);
    this.#ahead.clear();
    this.resetFab();
    if (this.tabName && !this.viewName()) this.viewName.set(this.tabName);
    this.childInit();
    await this.loadviewConfig();
  }

  childInit(): void {}

  setgetParam(): void {}

  async loadviewConfig(): Promise<void> {
    this.beginRun();
    // A read under way has just been overtaken, and will never say that it has ended.
    this.loading.set(false);
    this.childConfigView();
    this.buildSpec(await this.loadView());
    if (!this.viewConfig()) return;
    this.afterGetView();
    await this.get(this.getParam);
  }

  childConfigView(): void {}

  afterGetView(): void {
    this.setDefinicoes();
  }

  setDefinicoes(): void {
    this.toolbarService.setHeaderLocation({
      name: this.labelText('N1'),
      route: this.router.url,
      group: this.viewName(),
      order: 2,
    });
  }

  get(param: unknown): Promise<void> | void {
    return this.usePrt ? this.getPrt(param) : this.getView(param);
  }

  getView(param: unknown): Promise<void> {
    return this.reading(async () => this.contentEdit.set(await this.read(this.getFunc, param)));
  }

  getPrt(param: unknown): Promise<void> {
    return this.reading(async () => {
      const pending = await this.read(this.prtFunc, param);
      if (fieldOf(pending, this.oldContentFieldName)) {
        this.contentEdit.set(cloneOf(pending));
        this.oldContent.set(await this.read(this.getFunc, param));
        this.setFormDefaultValues();
      } else {
        this.contentEdit.set(cloneOf(await this.read(this.getFunc, param)));
        this.oldContent.set(undefined);
      }
    });
  }

  beforeGet(): void {
    this.loading.set(true);
    this.loaded.set(false);
    this.error.set(false);
  }

  setFormDefaultValues(): void {}

  afterGet(): void {
    this.configFab();
    this.loaded.set(true);
    this.loading.set(false);
    this.error.set(false);
  }

  configFab(): void {}

  handleError(failure?: unknown): void {
    this.loading.set(false);
    this.#failed.fail(failure);
    if (this.#failed.isMistake()) return;
    if (this.viewName() === this.kelTabManagerService.getActiveView()) this.showError();
  }

  showError(): void {
    this.snackBarNotify.show({ message: this.errorText(), status: -1 }, LONG_MESSAGE_MS);
  }

  /** Templates put it in the spinner's place while `error` holds. */
  errorText(): string {
    return this.#failed.text(this.viewConfig(), this.defaultErrorText());
  }

  onSubmit(result: unknown): void {
    if (!result) return;
    this.viewMode.set('V');
    void this.get(this.getParam);
  }

  viewModeChange(mode: PageMode): void {
    this.viewMode.set(mode);
    // The record may hold values that the server has yet to confirm, or takes as a mere proposal.
    if (mode === 'V' && this.#stored.isOld()) void this.get(this.getParam);
  }

  refreshNoLoader(): Promise<void> {
    return this.read(this.getFunc, this.getParam).then(
      (record) => {
        this.contentEdit.set(record);
        this.afterRefresh();
        this.error.set(false);
      },
      (failure) => this.handleError(failure),
    );
  }

  afterRefresh(): void {}

  semErros(): boolean {
    return !this.error();
  }

  override isVisible(key: string): boolean {
    return !!super.isVisible(key);
  }

  protected override handleLostView(): void {
    this.handleError();
  }

  protected defaultErrorText(): string {
    return this.#generalText();
  }

  protected read(operation: string, param: unknown): Promise<T> {
    const early = this.#ahead.get(operation);
    this.#ahead.delete(operation);
    const fits = early && early.param === param;
    return this.unlessOvertaken(
      fits ? early.reply : callService<T>(this.service, operation, param),
    );
  }

  /** Sends the requests of the next `get` at once and together; `read` takes their replies. */
  protected sendReadsNow(param: unknown): void {
    // These reads would have to be made again after the write.
    if (this.#writes.isUnderWay()) return;
    for (const operation of this.usePrt ? [this.prtFunc, this.getFunc] : [this.getFunc]) {
      const reply = callService<T>(this.service, operation, param);
      // Whoever takes the reply deals with its failure.
      reply.catch(() => {});
      this.#ahead.set(operation, { param, reply });
    }
  }

  /** The frame of every read. One asked for while another is under way is dropped. */
  protected async reading(reads: () => Promise<void>): Promise<void> {
    if (this.loading()) return;
    this.beforeGet();
    await this.#stored
      .latest(reads)
      .finally(() => this.#ahead.clear())
      .then(
        () => this.afterGet(),
        (failure) => this.handleError(failure),
      );
  }

  // For hosts: nothing here calls these.

  isActive(): boolean {
    return this.kelTabManagerService.isTabActive(this.tabName);
  }

  temAlteracoes(): boolean {
    return false;
  }
}
