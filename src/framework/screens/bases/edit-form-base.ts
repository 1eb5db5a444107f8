import {
  DestroyRef,
  Directive,
  ErrorHandler,
  inject,
  input,
  model,
  output,
  type OnInit,
} from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import type { MatDialogRef } from '@angular/material/dialog';
import dayjs from 'dayjs';
import { flattenMessage } from '@core/http/flatten-message';
import { injectDialog } from '@core/inject-dialog';
import { LONG_MESSAGE_MS, MessageBar } from '@core/message-bar/message-bar';
import { KelFwFormSpecBuilder } from '@framework/view-config/form-spec-builder';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import type { ViewMode } from '@framework/view-config/view-config';
import { KelNgDateService } from '@framework/dates/date-service';
import { askBeforeClose } from '../dialogs/ask-before-close';
import { injectCloseRequests } from '../dialogs/inject-close-requests';
import { injectCloseUnread } from '../dialogs/inject-close-unread';
import { FAB_SAVE, KelFabService } from '@framework/frame/fab/fab-service';
import { valueAt } from '@framework/pipes/value-at';
import { callService, type OperationName } from './call-service';
import { cloneOf } from '@framework/values/clone-of';
import { EditFormValueHelper } from './edit-form-value-helper';
import { fieldOf } from '@framework/values/field-of';
import { FieldRulesBase } from './field-rules-base';
import { differsFromOld, EMPTY_OLD_VALUE } from '@framework/values/old-value';
import {
  injectSaveText,
  toFailedSave,
  toSaveResult,
  type SaveResult,
} from '@core/http/save-result';
import { RecordForm } from './record-form';

/** A form that edits or creates one record, from the `edit` or `insert` map of its view. */
@Directive()
export abstract class EditFormBase<T extends object = Record<string, unknown>>
  extends FieldRulesBase
  implements OnInit
{
  protected readonly KelFabService = inject(KelFabService);
  protected readonly KelNgViewConfigService = inject(KelNgViewConfigService);
  protected readonly KelNgDateService = inject(KelNgDateService);
  protected readonly snackBarNotify = inject(MessageBar);
  protected readonly kelFwFormSpecBuilder = inject(KelFwFormSpecBuilder);
  protected readonly dialog = injectDialog();
  readonly #errors = inject(ErrorHandler);
  readonly #lifetime = inject(DestroyRef);
  readonly #record = new RecordForm(this);
  readonly #saveText = injectSaveText();
  readonly #closeUnread = injectCloseUnread();
  readonly #takeOverClosing = injectCloseRequests(() => this.close());

  readonly id = model<number | string | null>();
  readonly content = model({} as T);
  readonly oldContent = model<T>();
  readonly dialogRef = model<MatDialogRef<unknown>>();
  /** A container of several forms gives its own way of closing. */
  // eslint-disable-next-line @angular-eslint/no-input-rename -- `close` is also this class's operation
  readonly closeInstead = input<(() => void) | undefined>(undefined, { alias: 'close' });
  readonly onSubmit = output<T>();

  readonly form = this.#record.form;
  readonly submitting = this.#record.submitting;
  readonly isPreparing = this.#record.isPreparing;
  readonly valueSetGet = new EditFormValueHelper();
  initialFormValues?: object;
  /** The reads that the request depends on. They hold the save button back. */
  readonly reads = this.#record.reads;
  /** A form's own step before the request goes out. False keeps it back. */
  protected prepareSending?(isWanted: () => boolean): Promise<boolean>;

  /** Has the operation `updateFunc`, which takes the record and gives what `toSaveResult` reads. */
  service?: object;
  updateFunc = 'update' as OperationName;
  /** The field that marks `oldContent` as present. */
  keyField = 'cadNre';
  /** A save closes the dialog with the record, in place of emitting `onSubmit`. */
  card = false;

  ngOnInit(): void {
    void this.start();
  }

  async start(): Promise<void> {
    const dialogRef = this.dialogRef();
    if (dialogRef) this.#takeOverClosing(dialogRef);
    else this.resetFab();
    this.loaded.set(false);
    await this.loadViewConfig();
  }

  /** With a view given, the form is ready when this returns. */
  async loadViewConfig(): Promise<void> {
    this.beginRun();
    this.childConfigView();
    this.buildSpec(this.viewConfig() ?? (await this.loadView()));
    const spec = this.formSpec();
    if (!spec) return;
    if (!this.content()) this.content.set({} as T);
    this.setMode();
    this.#record.use(spec.getFormGroup(this.content()), () => this.isEditMode());
    this.childInit();
    this.setFormDefaultValues();
    if (!this.dialogRef()) this.configFab();
    this.loaded.set(true);
  }

  childConfigView(): void {}

  isEditMode(): boolean {
    return !!(this.id() || fieldOf(this.content(), 'id'));
  }

  setMode(): void {
    const spec = this.formSpec();
    if (spec) spec.mode = this.ruleMode();
  }

  childInit(): void {}

  setFormDefaultValues(): void {
    const form = this.form();
    const fields = this.viewConfig()?.[this.ruleMode()] ?? {};
    form.patchValue(this.valueSetGet.setValues(this.content(), form.controls, fields));
    this.setInitialValueCheck();
  }

  setInitialValueCheck(): void {
    this.initialFormValues = this.#record.snapshot();
    this.#record.onValueChange(() => this.isFormDirty());
  }

  configFab(): void {
    this.KelFabService.take(this, { ...FAB_SAVE, visible: 'temAlteracoes', click: 'update' });
  }

  temAlteracoes(): boolean {
    return !this.heldBack();
  }

  /** Why the form may not be sent, or a part of it not be left for the next one, in words. */
  heldBack(part?: AbstractControl, called?: string): string {
    return this.#record.heldBack(part, called);
  }

  /** Whether there is nothing to send until the user has changed something. */
  needsChange(): boolean {
    return true;
  }

  /** The keys of fields that the user isn't shown, by rules of the form's own. They hold nothing back. */
  unchecked(): readonly string[] {
    return [];
  }

  /** Makes an edited form pristine again when it is back at its loaded values. */
  isFormDirty(): void {
    if (this.isEditMode()) this.#record.markPristineIfAt(this.initialFormValues);
  }

  getFormValues(): void {
    const values = this.valueSetGet.getValues(this.form(), this.content());
    const lists = Object.entries(values).filter(([, value]) => Array.isArray(value));
    // Lists go first: the record of a host may have setters that read them.
    Object.assign(this.content(), { ...Object.fromEntries(lists), ...values });
  }

  manageDates(): void {}

  /** Saves and tells the user how it went. A subclass may give a result of its own. */
  async update(): Promise<unknown> {
    const take = () => {
      this.getFormValues();
      this.manageDates();
      if (!fieldOf(this.content(), 'id')) Object.assign(this.content(), { id: '' });
    };
    const send = () =>
      callService(this.service, this.updateFunc, this.content()).then(toSaveResult);
    return this.#record
      .save(this.content(), { take, check: this.prepareSending?.bind(this), send })
      .catch((failure: unknown) => {
        // A service may reject with a text for the user; this one is a mistake in the code.
        if (failure instanceof TypeError) this.#errors.handleError(failure);
        return toFailedSave(failure);
      })
      .then((result) => result && this.#afterSave(result));
  }

  giveUp(): void {
    this.#record.giveUp();
  }

  handleMessageNotification(message: unknown, status: number | string): void {
    const text = flattenMessage(message);
    if (text) this.snackBarNotify.show({ message: text, status: Number(status) }, LONG_MESSAGE_MS);
  }

  close(): void {
    const closeInstead = this.closeInstead();
    if (closeInstead) closeInstead();
    else askBeforeClose(this, this.dialogRef(), this, this.dialog);
  }

  onFileInput(_files?: File[]): void {
    this.form().markAsDirty();
  }

  onFileRemoved(_files?: File[]): void {
    this.form().markAsDirty();
  }

  getValue(path: string): unknown {
    return valueAt(path, this.content(), { maskDayjs: false });
  }

  getOld(path: string): unknown {
    return valueAt(path, this.oldContent(), { maskDayjs: false }) || EMPTY_OLD_VALUE;
  }

  showOld(path: string): boolean {
    return (
      !!fieldOf(this.oldContent(), this.keyField) &&
      differsFromOld(this.getValue(path), this.getOld(path))
    );
  }

  getDomainValue(key: string, group?: string): string | undefined {
    return this.#record.getDomainValue(key, group);
  }

  isEditable(key: string): boolean | '' {
    return this.setting(key, 'editable');
  }

  /** Shown as text to read: a field that can be edited is an input instead. */
  override isVisible(key: string): boolean | '' {
    return super.isVisible(key) && !this.isEditable(key);
  }

  isViewVisible(key: string): boolean {
    return !!super.isVisible(key);
  }

  isFabVisible(): boolean | '' {
    return this.isVisible('fab');
  }

  /** For `manageDates`: a date picker leaves a day.js value where the record keeps a date. */
  protected makeDates(...keys: (keyof T & string)[]): void {
    for (const key of keys) {
      const value = this.content()[key];
      if (dayjs.isDayjs(value)) Object.assign(this.content(), { [key]: value.toDate() });
    }
  }

  protected override handleLostView(): void {
    const dialogRef = this.dialogRef();
    if (dialogRef) this.#closeUnread(dialogRef);
  }

  protected override ruleMode(): ViewMode {
    return this.isEditMode() ? 'edit' : 'insert';
  }

  #afterSave(result: SaveResult): void {
    const { status, id } = result;
    if (status > 0) {
      // The saved values are now the ones that count as "no change".
      this.initialFormValues = this.#record.snapshot();
      this.form().markAsPristine();
      if (id !== undefined) Object.assign(this.content(), { id });
      if (this.card) this.dialogRef()?.close(this.content());
      else if (!this.#lifetime.destroyed) this.onSubmit.emit(cloneOf(this.content()));
    }
    this.handleMessageNotification(this.#saveText(result), status);
  }
}
