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
  isMistake,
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
  /** Replaces what `close()` does, for a form that shares its dialog with other forms. */
  // eslint-disable-next-line @angular-eslint/no-input-rename -- `close` is also this class's operation
  readonly closeInstead = input<(() => void) | undefined>(undefined, { alias: 'close' });
  readonly onSubmit = output<T>();

  readonly form = this.#record.form;
  readonly submitting = this.#record.submitting;
  readonly isPreparing = this.#record.isPreparing;
  readonly valueSetGet = new EditFormValueHelper();
  initialFormValues?: object;
  /** The look-ups that a save depends on. The form can't be saved while one is pending. */
  readonly reads = this.#record.reads;
  /** An optional step before the request is sent, such as a question. `false` stops the save. */
  protected prepareSending?(isWanted: () => boolean): Promise<boolean>;

  /** Saves the record with its operation `updateFunc`. `toSaveResult` reads what that returns. */
  service?: object;
  updateFunc = 'update' as OperationName;
  /** A field that every old record has. If `oldContent` lacks it, no old values show. */
  keyField = 'cadNre';
  /** Whether a save closes the dialog with the record, instead of emitting `onSubmit`. */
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

  /** If `viewConfig` is already set, this runs synchronously: the form is ready when it returns. */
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

  /**
   * Why the form can't be saved; "" if it can. With `part`, why the user can't go on from that step
   * of the form. `partName` replaces the names of the fields in this text.
   */
  heldBack(part?: AbstractControl, partName?: string): string {
    return this.#record.heldBack(part, partName);
  }

  /** Whether the user must change something before the form can be saved. */
  needsChange(): boolean {
    return true;
  }

  /** Keys of fields that the form's own rules hide. Their errors don't prevent a save. */
  unchecked(): readonly string[] {
    return [];
  }

  /** Makes a stored record's form pristine again if its values equal the loaded ones. */
  isFormDirty(): void {
    if (this.isEditMode()) this.#record.markPristineIfAt(this.initialFormValues);
  }

  getFormValues(): void {
    const values = this.valueSetGet.getValues(this.form(), this.content());
    const lists = Object.entries(values).filter(([, value]) => Array.isArray(value));
    // Lists go first: an organisation's own record class may have setters that read them.
    Object.assign(this.content(), { ...Object.fromEntries(lists), ...values });
  }

  manageDates(): void {}

  /** Saves, and shows the result to the user. A subclass may resolve to a value of its own. */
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
        if (isMistake(failure)) this.#errors.handleError(failure);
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

  /** Whether the field shows as plain text. Editable fields don't: they show as inputs. */
  override isVisible(key: string): boolean | '' {
    return super.isVisible(key) && !this.isEditable(key);
  }

  isViewVisible(key: string): boolean {
    return !!super.isVisible(key);
  }

  isFabVisible(): boolean | '' {
    return this.isVisible('fab');
  }

  /** For `manageDates`: turns the day.js values of date pickers into the record's `Date`s. */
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
      // From now on, the saved values count as unchanged.
      this.initialFormValues = this.#record.snapshot();
      this.form().markAsPristine();
      if (id !== undefined) Object.assign(this.content(), { id });
      if (this.card) this.dialogRef()?.close(this.content());
      else if (!this.#lifetime.destroyed) this.onSubmit.emit(cloneOf(this.content()));
    }
    this.handleMessageNotification(this.#saveText(result), status);
  }
}
