import {
  DestroyRef,
  Directive,
  effect,
  ErrorHandler,
  inject,
  model,
  output,
  untracked,
} from '@angular/core';
import type { AbstractControl, FormGroup } from '@angular/forms';
import type { MatDialogRef } from '@angular/material/dialog';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { injectDialog } from '@core/inject-dialog';
import { MessageBar } from '@core/message-bar/message-bar';
import type { FormSpec } from '@framework/view-config/form-spec';
import type { ViewMode } from '@framework/view-config/view-config';
import { askBeforeClose } from '../dialogs/ask-before-close';
import { ConfirmDialogComponent } from '../dialogs/confirm-dialog';
import { injectCloseRequests } from '../dialogs/inject-close-requests';
import { injectCloseUnread } from '../dialogs/inject-close-unread';
import { FormValueHelper } from '@framework/view-config/form-value-helper';
import { callService, type OperationName } from './call-service';
import { fieldOf } from '@framework/values/field-of';
import { injectTellSave, toSaveResult } from '@core/http/save-result';
import { RecordForm } from './record-form';
import { ViewBase } from './view-base';
import { FAB_SAVE } from '@framework/frame/fab/fab-service';

/** A form for one record, saved by an operation that returns an `ApiResponse`. */
@Directive()
export abstract class FormBase<T extends object = Record<string, unknown>> extends ViewBase<T> {
  protected readonly snackService = inject(MessageBar);
  protected readonly httpService = inject(HttpApiService);
  protected readonly dialog = injectDialog();
  readonly #errors = inject(ErrorHandler);
  readonly #lifetime = inject(DestroyRef);
  readonly #tellSave = injectTellSave();
  readonly #record = new RecordForm(this);
  readonly #closeUnread = injectCloseUnread();
  readonly #takeOverClosing = injectCloseRequests(() => this.close());

  /** "view" is read-only. Any other value becomes "edit" for a stored record, else "insert". */
  readonly mode = model<string | undefined>('view');
  readonly id = model<number | string | null>();
  readonly service = model<object>();
  readonly submitFn = model('set' as OperationName);
  readonly dialogRef = model<MatDialogRef<unknown>>();
  readonly submitted = output<T>();
  readonly formChange = output<this>();

  readonly form = this.#record.form;
  readonly submitting = this.#record.submitting;
  readonly isPreparing = this.#record.isPreparing;
  readonly valueSetGet = new FormValueHelper();
  initialFormValues?: object;
  /** The look-ups that a save depends on. The form can't be saved while one is pending. */
  readonly reads = this.#record.reads;
  /** An optional step before the request is sent, such as a question. `false` stops the save. */
  protected prepareSending?(isWanted: () => boolean): Promise<boolean>;

  constructor() {
    super();
    effect(() => {
      const mode = this.mode();
      untracked(() => this.formSpec() && this.formSpec()?.mode !== mode && this.showView());
    });
  }

  isEditMode(): boolean {
    return !!(this.id() || fieldOf(this.content(), 'id'));
  }

  setMode(): void {
    const formMode = this.isEditMode() ? 'edit' : 'insert';
    const mode = this.mode() === 'view' ? 'view' : formMode;
    this.mode.set(mode);
    const spec = this.formSpec();
    if (spec) spec.mode = mode;
  }

  override afterGetView(): void {
    this.formChange.emit(this);
    super.afterGetView();
  }

  setFormDefaultValues(): void {
    const form = this.form();
    const fields = this.formSpec()?.controls[this.mode() as ViewMode] ?? {};
    form.patchValue(this.valueSetGet.setValues(this.content(), form.controls, fields));
    this.setInitialValueCheck();
  }

  setInitialValueCheck(): void {
    this.initialFormValues = this.#record.snapshot();
    this.#record.onValueChange(() => this.isFormDirty());
  }

  override configFab(): void {
    this.fabService.take(this, { ...FAB_SAVE, visible: 'isFormValid', click: 'submit' });
  }

  isFormValid(): boolean {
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

  /**
   * Keys of fields that the user can't fill in, for example because they're hidden. Their errors
   * don't prevent a save.
   */
  unchecked(): readonly string[] {
    return [];
  }

  /** Makes a stored record's form pristine again if its values equal the loaded ones. */
  isFormDirty(): void {
    if (!this.isEditMode()) return;
    // While the form is pristine, the change isn't the user's: for example, a look-up has completed
    // a stored item. The new values then count as unchanged.
    if (this.form().pristine) this.initialFormValues = this.#record.snapshot();
    else this.#record.markPristineIfAt(this.initialFormValues);
  }

  getFormValues(): void {
    Object.assign(this.content(), this.valueSetGet.getValues(this.form(), this.content()));
  }

  async submit(): Promise<void> {
    const take = () => this.getFormValues();
    const send = async () => {
      const answer = await callService<ApiResponse>(
        this.service(),
        this.submitFn(),
        this.content(),
      ).catch((failure: unknown) => this.#errors.handleError(failure));
      const result = toSaveResult(answer);
      if (answer && !result.unconfirmed) return answer;
      this.#tellSave(result);
      return { status: result.status, message: [] };
    };
    const check = this.prepareSending?.bind(this);
    const reply = await this.#record.save(this.content(), { take, check, send });
    if (!reply) return;
    if (reply.status > 0) this.onSubmitSuccess(reply);
    else this.onSubmitError(reply);
  }

  giveUp(): void {
    this.#record.giveUp();
  }

  onSubmitSuccess(reply: ApiResponse): void {
    // From now on, the saved values count as unchanged.
    this.initialFormValues = this.#record.snapshot();
    this.form().markAsPristine();
    this.httpService.handleSuccessMessage(reply.message);
    if (reply.id !== undefined) Object.assign(this.content(), { id: reply.id });
    if (this.#lifetime.destroyed) return;
    this.id.set(reply.id ?? this.id());
    const dialogRef = this.dialogRef();
    if (dialogRef) dialogRef.close(this.content());
    else this.submitted.emit(this.content());
  }

  /** Override to react to a failed save. The user has already seen the error message. */
  onSubmitError(_reply: ApiResponse): void {}

  close(): void {
    askBeforeClose(this, this.dialogRef(), this, this.dialog, ConfirmDialogComponent);
  }

  onFileAccept(_files?: File[]): void {
    this.form().markAsDirty();
  }

  onFileRemove(_files?: File[]): void {
    this.form().markAsDirty();
  }

  protected override handleLostView(): void {
    const dialogRef = this.dialogRef();
    if (dialogRef) this.#closeUnread(dialogRef);
    else super.handleLostView();
  }

  protected override beforeStart(): void {
    const dialogRef = this.dialogRef();
    if (dialogRef) this.#takeOverClosing(dialogRef);
    else this.resetFab();
  }

  /**
   * Call it in the constructor of a form that restores unsaved input when the user returns. They
   * can then go to another screen without a warning. Signing out and some other steps still warn:
   * if the user confirms, `forget` must delete the input.
   */
  protected bringBackTyped(forget: () => void): void {
    this.#record.forget = forget;
  }

  /** Override in a form that is one row of a parent form, to use that row's group. */
  protected buildForm(spec: FormSpec): FormGroup {
    return spec.getFormGroup(this.content());
  }

  protected override showView(): void {
    const spec = this.formSpec();
    if (!spec) return;
    if (!this.content()) this.content.set({} as T);
    this.setMode();
    this.#record.use(this.buildForm(spec), () => this.isEditMode());
    this.afterGetView();
    this.setFormDefaultValues();
    if (!this.dialogRef()) this.configFab();
  }

  // Public API: organisations' own screens use these.

  getDomainValue(field: string, group?: string): string | undefined {
    return this.#record.getDomainValue(field, group);
  }

  getType(key: string): number {
    return this.formSpec()?.getType(key) ?? 1;
  }
}
