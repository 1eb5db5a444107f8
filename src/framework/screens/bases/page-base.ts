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
 * A screen that shows one record and, if there is one, the change to it that waits for approval.
 * Mostly it's a tab of a page, not a page of its own.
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

  /** Reads the record with its operations `prtFunc` and `getFunc`, which take `getParam`. */
  service?: object;
  getParam?: unknown;
  prtFunc = 'getPrt' as OperationName;
  getFunc = 'get' as OperationName;
  usePrt = true;
  /** A field of `prtFunc`'s result that is filled only if there is a pending change. */
  oldContentFieldName?: string;
  /** The screen's view id, which is also its name among the tabs around it. */
  tabName?: string;

  /** What the screen shows and edits: the pending change if there is one. */
  readonly contentEdit = signal<T | undefined>(undefined);
  /** The record as it is now, while `contentEdit` contains a pending change. */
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

  readonly #earlyReplies = new Map<string, { param: unknown; reply: Promise<T> }>();
  readonly #stored = whenStored(() => {
    // During a read there's nothing to do: `#stored.latest` repeats it by itself.
    if (this.loading()) return;
    this.#earlyReplies.clear();
    // An open form keeps what the user typed: `viewModeChange` reads again when it closes.
    if (this.viewMode() === 'V' && this.viewConfig()) void this.get(this.getParam);
  });

  ngOnInit(): void {
    void this.start();
  }

  async start(): Promise<void> {
    this.error.set(false);
    this.#earlyReplies.clear();
    this.resetFab();
    if (this.tabName && !this.viewName()) this.viewName.set(this.tabName);
    this.childInit();
    await this.loadviewConfig();
  }

  childInit(): void {}

  setgetParam(): void {}

  async loadviewConfig(): Promise<void> {
    this.beginRun();
    // After `beginRun` a running read never settles, so it can't reset `loading` itself.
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

  /** Templates show it instead of the spinner while `error` is true. */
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
    // Read again: a save may have written the form's values into the record shown here, but the
    // server may not have accepted them yet, or may treat them as a pending change.
    if (mode === 'V' && this.#stored.isOld()) void this.get(this.getParam);
  }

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
    const early = this.#earlyReplies.get(operation);
    this.#earlyReplies.delete(operation);
    const fits = early && early.param === param;
    return this.unlessOvertaken(
      fits ? early.reply : callService<T>(this.service, operation, param),
    );
  }

  /**
   * Sends the requests of the next `get` now, all at the same time. `read` then uses their replies.
   */
  protected sendReadsNow(param: unknown): void {
    // These reads would have to be made again after the write.
    if (this.#writes.isUnderWay()) return;
    for (const operation of this.usePrt ? [this.prtFunc, this.getFunc] : [this.getFunc]) {
      const reply = callService<T>(this.service, operation, param);
      // `read` deals with a failure when it takes the reply.
      reply.catch(() => {});
      this.#earlyReplies.set(operation, { param, reply });
    }
  }

  /**
   * Runs `reads`: shows the spinner, then the record or the error. Does nothing during another
   * read.
   */
  protected async reading(reads: () => Promise<void>): Promise<void> {
    if (this.loading()) return;
    this.beforeGet();
    // If another employee is picked during a save, only their record may be read after it.
    const read = this.ifStillCurrent(reads);
    await this.#stored
      .latest(() => read() ?? new Promise<void>(() => {}))
      .finally(() => this.#earlyReplies.clear())
      .then(
        () => this.afterGet(),
        (failure) => this.handleError(failure),
      );
  }

  // Public API: organisations' own screens use these.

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

  isActive(): boolean {
    return this.kelTabManagerService.isTabActive(this.tabName);
  }

  temAlteracoes(): boolean {
    return false;
  }
}
