import { DestroyRef, Directive, effect, inject, model, output, untracked } from '@angular/core';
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

/** A form over one record, saved by an operation that answers with an `ApiResponse`. */
@Directive()
export abstract class FormBase<T extends object = Record<string, unknown>> extends ViewBase<T> {
  protected readonly snackService = inject(MessageBar);
  protected readonly httpService = inject(HttpApiService);
  protected readonly dialog = injectDialog();
  readonly #lifetime = inject(DestroyRef);
  readonly #tellSave = injectTellSave();
  readonly #record = new RecordForm(this);
  readonly #closeUnread = injectCloseUnread();
  readonly #takeOverClosing = injectCloseRequests(() => this.close());

  /** Anything but "view" asks for a form, and becomes "edit" or "insert". */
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
  /** The reads that the request depends on. They hold the save button back. */
  readonly reads = this.#record.reads;
  /** A form's own step before the request goes out. False keeps it back. */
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
    if (!this.isEditMode()) return;
    // A look-up has completed its stored item: the user has changed nothing yet.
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
      );
      const result = toSaveResult(answer);
      if (!result.unconfirmed) return answer;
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
    // The saved values are now the ones that count as "no change".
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

  /** The user has already been told. */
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
   * For the constructor of a form that brings back what was typed: going to another screen then
   * asks nothing. Where the user is asked all the same, and gives it up, `forget` drops it.
   */
  protected bringBackTyped(forget: () => void): void {
    this.#record.forget = forget;
  }

  /** A form that is one row of a parent form gives that row's group instead. */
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

  // For hosts: nothing here calls these.

  getDomainValue(field: string, group?: string): string | undefined {
    return this.#record.getDomainValue(field, group);
  }

  getType(key: string): number {
    return this.formSpec()?.getType(key) ?? 1;
  }
}
