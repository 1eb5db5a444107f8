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

/**
 * A screen that loads its view configuration, and shows the data in `content`. `T` is the type of
 * that data, and includes `undefined` if there may be none.
 */
@Directive()
export abstract class ViewBase<T = unknown> extends ScreenBase implements FieldContext, OnInit {
  protected readonly fabService = inject(KelFabService);
  protected readonly viewService = inject(KelNgViewConfigService);
  protected readonly dateService = inject(KelNgDateService);
  protected readonly formService = inject(KelFwFormSpecBuilder);

  readonly #failed = new FailedState();
  #latestRead?: Promise<unknown>;

  /** True after a failure: `load-state` then shows `errorText` instead of the spinner. */
  readonly error = this.#failed.error;
  readonly content = model(undefined as T);
  readonly oldContent = model<T>();
  readonly tabIndex = signal(0);
  /** A field that every old record has. If `oldContent` lacks it, no old values show. */
  keyField?: string;

  ngOnInit(): void {
    void this.start();
  }

  /** May run again, such as after a failure. It keeps the view unless `viewConfig` was cleared. */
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
    // Only if `loaded` is on: otherwise this delayed `false` could overwrite the `true` of a screen
    // that has become ready meanwhile.
    if (this.loaded()) nextTurn(() => this.loaded.set(false));
  }

  async getViewConfig(): Promise<ViewConfig | undefined> {
    return this.viewConfig() ?? this.loadView();
  }

  afterGetView(): void {
    this.setConfigurations();
  }

  /** Override it to read the screen's data, with `showWhenRead`. */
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
    return this.#failed.readFailedText();
  }

  /**
   * Shows the spinner until `read` settles. Then passes the result to `show`, or shows the error.
   * The result is ignored if the screen has begun another read, has started again or is destroyed.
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
      // `beforeGetView` may have queued a `loaded.set(false)`, and this `true` must come after it.
      nextTurn(this.ifStillCurrent(() => isLatest() && this.loaded.set(true)));
    } catch (failure) {
      if (isLatest()) this.handleError(failure);
    }
  }

  protected beforeStart(): void {
    this.resetFab();
  }

  /** Runs the steps that need the view's field rules. */
  protected showView(): void {
    this.afterGetView();
    this.configFab();
  }

  // Public API: organisations' own screens use these.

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
