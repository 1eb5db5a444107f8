import { Directive, inject, signal } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { Subject, type Observable } from 'rxjs';
import type { ViewConfig } from '@framework/view-config/view-config';
import { EditFormBase } from './edit-form-base';

export interface CardDialogData<T = unknown> {
  mode: 'ADD' | 'EDIT';
  /** When editing, a copy of the list's record. */
  card: T;
  oldCard?: T;
  colaborador?: number | string;
  viewConfig?: ViewConfig;
}

/** The dialog that adds or edits one card. A save closes it, with the record as its result. */
@Directive()
export abstract class CardDialogBase<
  T extends object = Record<string, unknown>,
> extends EditFormBase<T> {
  readonly #refreshes = new Subject<boolean>();

  /** A copy of the dialog's data, since one dialog may contain several forms. */
  data = { ...inject(MAT_DIALOG_DATA, { optional: true }) } as CardDialogData<T>;
  /** The class of a new card's record. */
  type?: new (source: never) => T;
  /** The field of a new card that gets the employee's number, if `data.colaborador` is set. */
  employeeField = 'cadNre';
  /** `type` is constructed with a new object of this class, or with `{}` by default. */
  typeTemplate?: new () => object;
  /** True if the opener or the subclass provides the new card, in `data.card`. */
  hasPreviousVal = false;
  editLabel: string | false = '';
  addLabel: string | false = '';
  /**
   * The dialog's title: by default the label of the view's key `add` in the current mode.
   * `childInit` can set another.
   */
  readonly formLabel = signal('');
  readonly onRefresh = outputFromObservable(this.#refreshes);

  override keyField = 'id';
  override card = true;

  constructor() {
    super();
    this.dialogRef.set(inject(MatDialogRef, { optional: true }) ?? undefined);
  }

  override start(): Promise<void> {
    if (!this.isEditMode() && !this.hasPreviousVal) {
      const source = (this.typeTemplate ? new this.typeTemplate() : {}) as never;
      const card: T = this.type ? new this.type(source) : source;
      const { colaborador } = this.data;
      this.data.card = colaborador
        ? Object.assign(card, { [this.employeeField]: colaborador })
        : card;
    }
    this.viewConfig.set(this.data.viewConfig);
    this.content.set(this.data.card);
    this.oldContent.set(this.data.oldCard);
    return super.start();
  }

  override isEditMode(): boolean {
    return this.data.mode === 'EDIT';
  }

  override setFormDefaultValues(): void {
    this.#followCard();
    if (!this.formLabel()) this.formLabel.set(this.labelText('add'));
    super.setFormDefaultValues();
  }

  override configFab(): void {}

  override update(): Promise<unknown> {
    this.#followCard();
    return super.update();
  }

  override isEditable(key: string): boolean {
    return !!super.isEditable(key);
  }

  override isVisible(key: string): boolean {
    return !!super.isVisible(key);
  }

  generateLabels(): void {
    this.formLabel.set((this.isEditMode() ? this.editLabel : this.addLabel) || '');
  }

  /** Takes the card from `data`, since a subclass may have replaced it there after the start. */
  #followCard(): void {
    this.data.card ??= this.content();
    this.content.set(this.data.card);
  }

  // Public API: organisations' own screens use these.

  refresh(value: boolean): void {
    this.#refreshes.next(value);
  }

  onRefreshListener(): Observable<boolean> {
    return this.#refreshes.asObservable();
  }
}
