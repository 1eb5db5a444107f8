import {
  afterEveryRender,
  ChangeDetectorRef,
  DestroyRef,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';
import type { Subscription } from 'rxjs';
import { holdSessionWhile, holdWhileUnsaved } from '@core/auth/session-hold';
import type { UnsavedForm } from '@core/unsaved-forms';
import { ObjectUtils } from '@framework/values/object-utils';
import { fieldOf } from '@framework/values/field-of';
import { setStoredRecord } from '@framework/view-config/stored-record';
import { isUnsettled } from '@framework/view-config/validation/unsettled';
import { LeaveQuestion } from '../dialogs/leave-question';
import { savesUnderWay } from './saves-under-way';

/**
 * What the two form bases share: a form that templates can follow, and its way to the server. Make
 * it in an injection context.
 */
export class RecordForm implements UnsavedForm {
  outlivesScreen = false;
  /** Set again after each change of value, validity or dirtiness, so whatever reads it follows. */
  readonly form = signal<FormGroup>(new FormGroup({}), { equal: () => false });
  readonly submitting = signal(false);

  /** Draws the screen again after a record was changed in place, which no signal tells. */
  readonly #view = inject(ChangeDetectorRef);
  #announcedState = this.#state();
  /** Apart from `submitting`, which a screen may set itself while it prepares a save. */
  #saving = false;
  #events?: Subscription;
  #values?: Subscription;

  constructor() {
    inject(LeaveQuestion);
    holdWhileUnsaved(this);
    holdSessionWhile(this.submitting);
    // Controls switched or validated without an event are found out here.
    afterEveryRender(() => this.#state() !== this.#announcedState && this.#announce());
    inject(DestroyRef).onDestroy(() => this.#stopListening());
  }

  isUnsaved(): boolean {
    return this.form().dirty;
  }

  use(form: FormGroup, isStored: () => boolean): void {
    this.#stopListening();
    setStoredRecord(form, isStored);
    this.form.set(form);
    this.#events = form.events.subscribe(() => this.#announce());
  }

  /** Runs `check` after every change of value, in place of the one given before. */
  onValueChange(check: () => void): void {
    this.#values?.unsubscribe();
    this.#values = this.form().valueChanges.subscribe(check);
  }

  /** The values as they are now, safe from inputs that change their list in place. */
  snapshot(): object {
    return copyValues(this.form()) as object;
  }

  markPristineIfAt(values: object | undefined): void {
    if (ObjectUtils.deepEquals(values, this.form().value)) this.form().markAsPristine();
  }

  canSave(): boolean {
    const form = this.form();
    return form.dirty && form.valid && !this.submitting();
  }

  getDomainValue(key: string, group?: string): string | undefined {
    const parent = group ? this.form().get(group) : this.form();
    const control = (parent instanceof FormArray ? parent.at(0) : parent)?.get(key);
    return fieldOf(control?.value, 'value') as string | undefined;
  }

  /**
   * `send` writes the form's values into the record and saves it. Read mode shows that same record,
   * so it gets its former values back unless the server accepts. While a save runs, another is
   * not started, and gives nothing. Nor is one over a choice that still waits for its list: a quick
   * press can come before the button has gone.
   */
  async save<R extends { status: number }>(
    record: object,
    send: () => Promise<R>,
  ): Promise<R | undefined> {
    if (this.#saving || isUnsettled(this.form())) return undefined;
    this.#saving = true;
    const former = { ...record };
    let accepted = false;
    this.submitting.set(true);
    try {
      const sending = send();
      this.#view.markForCheck();
      savesUnderWay.set(record, Promise.allSettled([sending]));
      const reply = await sending;
      accepted = reply.status > 0;
      return reply;
    } finally {
      savesUnderWay.delete(record);
      this.#saving = false;
      this.submitting.set(false);
      if (!accepted) restore(record, former);
      this.#view.markForCheck();
    }
  }

  #state(): string {
    const { dirty, status } = untracked(this.form);
    return `${dirty} ${status}`;
  }

  #announce(): void {
    this.#announcedState = this.#state();
    untracked(() => this.form.set(this.form()));
  }

  #stopListening(): void {
    this.#events?.unsubscribe();
    this.#values?.unsubscribe();
  }
}

/** New lists and groups, holding the same files, dates and records. */
export function copyValues(control: AbstractControl): unknown {
  const counts = (child: AbstractControl) => child.enabled || control.disabled;
  if (control instanceof FormArray) return control.controls.filter(counts).map(copyValues);
  if (control instanceof FormGroup) {
    const children = Object.entries(control.controls).filter(([, child]) => counts(child));
    return Object.fromEntries(children.map(([key, child]) => [key, copyValues(child)]));
  }
  return Array.isArray(control.value) ? [...control.value] : control.value;
}

function restore(record: object, former: object): void {
  for (const key of Object.keys(record)) {
    if (!(key in former)) Reflect.deleteProperty(record, key);
  }
  Object.assign(record, former);
}
