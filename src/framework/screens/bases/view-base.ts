import { Directive, inject, model, signal, type OnInit } from '@angular/core';
import { nextTurn } from '@core/next-turn';
import type { FieldContext } from '@framework/view-config/field-context';
import { KelFwFormSpecBuilder } from '@framework/view-config/form-spec-builder';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import type { ViewConfig } from '@framework/view-config/view-config';
import { KelNgDateService } from '@framework/dates/date-service';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { valueAt } from '@framework/pipes/value-at';
import { fieldOf } from '@framework/values/field-of';
import { differsFromOld } from '@framework/values/old-value';
import { ScreenBase } from './screen-base';
import { FailedState } from './failed-state';

/** A read-only screen. `T` includes `undefined` where the screen can be without a record. */
@Directive()
export abstract class ViewBase<T = unknown> extends ScreenBase implements FieldContext, OnInit {
  protected readonly fabService = inject(KelFabService);
  protected readonly viewService = inject(KelNgViewConfigService);
  protected readonly dateService = inject(KelNgDateService);
  protected readonly formService = inject(KelFwFormSpecBuilder);

  readonly #failed = new FailedState();
  #latestRead?: Promise<unknown>;

  /** On while `load-state` shows `errorText` in the spinner's place. */
  readonly error = this.#failed.error;
  readonly content = model(undefined as T);
  readonly oldContent = model<T>();
  readonly tabIndex = signal(0);
  /** The field that marks `oldContent` as present. Without it no old value shows. */
  keyField?: string;

  ngOnInit(): void {
    void this.start();
  }

  /** May run later, or again; the view is then loaded anew only if `viewConfig` was cleared. */
  async start(): Promise<void> {
    this.beginRun();
    this.error.set(false);
    this.beforeStart();
    this.beforeGetView();
    const view = await this.unlessOvertaken(this.getViewConfig());
    if (!view) return;
    this.buildSpec(view);
    this.showView();
  }

  beforeGetView(): void {
    // `loaded` is switched off only when it is on, or this would undo a screen that is ready within
    // the turn.
    if (this.loaded()) nextTurn(() => this.loaded.set(false));
  }

  async getViewConfig(): Promise<ViewConfig | undefined> {
    return this.viewConfig() ?? this.loadView();
  }

  afterGetView(): void {
    this.setConfigurations();
  }

  /** Screens read their data here, with `showWhenRead`. */
  setConfigurations(): void {
    nextTurn(this.ifStillCurrent(() => this.loaded.set(true)));
  }

  configFab(): void {}

  handleError(failure?: unknown): void {
    this.loaded.set(false);
    this.#failed.fail(failure);
  }

  errorText(): string {
    return this.#failed.text(this.viewConfig(), this.defaultErrorText());
  }

  isEditable(key: string): boolean {
    return this.formSpec()?.isEditable(key) ?? false;
  }

  isVisible(key: string): boolean {
    return this.formSpec()?.isVisible(key) ?? false;
  }

  isRequired(key: string): boolean {
    return this.formSpec()?.isRequired(key) ?? false;
  }

  isMultiple(key: string): boolean {
    return this.formSpec()?.isMultiple(key) ?? false;
  }

  getLabel(key: string): string | false {
    return this.formSpec()?.getLabel(key) ?? '';
  }

  getHelpText(key: string): string | false {
    return this.formSpec()?.getHelpText(key) ?? '';
  }

  getSupportedFiles(key: string): string | false {
    return this.formSpec()?.getSupportedFiles(key) ?? '';
  }

  getMaxLength(key: string): number {
    return this.formSpec()?.getMaxLength(key) ?? 0;
  }

  getMaxFileSize(key: string): number {
    return this.formSpec()?.getMaxFileSize(key) ?? 0;
  }

  getValue(path: string): unknown {
    return valueAt(path, this.content());
  }

  getOld(path: string): unknown {
    return valueAt(path, this.oldContent());
  }

  showOld(path: string): boolean {
    return (
      !!fieldOf(this.oldContent(), this.keyField) &&
      differsFromOld(this.getValue(path), this.getOld(path))
    );
  }

  protected override handleLostView(): void {
    this.handleError();
  }

  protected defaultErrorText(): string {
    return this.#failed.unreadText();
  }

  /**
   * The spinner until `read` has answered; then `show` takes the result and the screen is loaded,
   * or it has failed. A later read, a new start and leaving the screen each drop the result.
   */
  protected async showWhenRead<R>(read: Promise<R>, show: (result: R) => void): Promise<void> {
    const isLatest = () => read === this.#latestRead;
    this.#latestRead = read;
    this.error.set(false);
    this.loaded.set(false);
    try {
      const result = await this.unlessOvertaken(read);
      if (!isLatest()) return;
      show(result);
      // Not at once: `beforeGetView` may still have to switch it off.
      nextTurn(this.ifStillCurrent(() => isLatest() && this.loaded.set(true)));
    } catch (failure) {
      if (isLatest()) this.handleError(failure);
    }
  }

  protected beforeStart(): void {
    this.resetFab();
  }

  /** The steps that follow once the field rules are there. */
  protected showView(): void {
    this.afterGetView();
    this.configFab();
  }

  // For hosts: nothing here calls these.

  onTabChange({ index }: { index: number }): void {
    this.tabIndex.set(index);
  }

  isDisable(key: string): boolean {
    return this.formSpec()?.isDisable(key) ?? true;
  }

  getMinLength(key: string): number {
    return this.formSpec()?.getMinLength(key) ?? 0;
  }
}
