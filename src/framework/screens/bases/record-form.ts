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
import { AuthService } from '@core/auth/auth-service';
import { holdSessionWhile, holdWhileUnsaved } from '@core/auth/session-hold';
import { ownTexts } from '@core/config/own-texts';
import type { UnsavedForm } from '@core/unsaved-forms';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ObjectUtils } from '@framework/values/object-utils';
import { fieldOf } from '@framework/values/field-of';
import { isDrawn } from '@framework/view-config/drawn-controls';
import { setStoredRecord } from '@framework/view-config/proposals';
import { isTyped } from '@framework/view-config/validation/unsettled';
import { LeaveQuestion } from '../dialogs/leave-question';
import { FormReads } from './form-reads';

interface SaveSteps<R> {
  take(): void;
  /** `false` stops the save. `isWanted()` becomes false when the user cancels it. */
  check?(isWanted: () => boolean): Promise<boolean>;
  send(): Promise<R>;
}

/** What the screen decides about its form. */
interface FormRules {
  getLabel(key: string): string | false;
  needsChange(): boolean;
  unchecked(): readonly string[];
}

/**
 * What `FormBase` and `EditFormBase` share: the form as a signal, the reason why it can't be saved,
 * and the save itself. Create it in an injection context.
 */
export class RecordForm implements UnsavedForm {
  forget?: () => void;
  /**
   * Set again after each change of value, validity or dirtiness, so that everything that reads it
   * updates.
   */
  readonly form = signal<FormGroup>(new FormGroup({}), { equal: () => false });
  readonly submitting = signal(false);
  /** From the click on save until the request is sent. Until then the user can cancel. */
  readonly isPreparing = signal(false);
  /** The look-ups that a save depends on. The form can't be saved while one is pending. */
  readonly reads = new FormReads();

  readonly #texts = ownTexts({
    pt: {
      saving: 'A gravar…',
      lost: 'Não foi possível carregar:',
      awaited: 'A carregar:',
      complete: 'Para gravar, complete:',
      someField: 'os campos em falta',
      unchanged: 'Ainda não há alterações.',
      employee: 'Colaborador',
    },
    en: {
      saving: 'Saving…',
      lost: "Couldn't load:",
      awaited: 'Loading:',
      complete: 'To save, complete:',
      someField: 'the missing fields',
      unchanged: 'No changes yet.',
      employee: 'Employee',
    },
  });
  readonly #auth = inject(AuthService);
  readonly #colleagues = inject(KelColaboradorService);
  /**
   * The employee who was selected when the form was opened. A save is about them, unless
   * `KelColaboradorService.openFor` has named somebody else.
   */
  #employee = '';
  /** Renders the screen again after the record was changed in place, which no signal reports. */
  readonly #view = inject(ChangeDetectorRef);
  #announcedState = this.#state();
  #save?: { record: object; former: object };
  #events?: Subscription;
  #values?: Subscription;

  constructor(private readonly rules: FormRules) {
    inject(LeaveQuestion);
    holdWhileUnsaved(this);
    holdSessionWhile(this.submitting);
    // Notices controls that were enabled, validated or rendered without an event.
    afterEveryRender(() => this.#state() !== this.#announcedState && this.#announce());
    inject(DestroyRef).onDestroy(() => this.#stopListening());
  }

  isUnsaved(): boolean {
    return this.form().dirty;
  }

  use(form: FormGroup, isStored: () => boolean): void {
    this.#stopListening();
    this.#employee = this.#colleagues.getCurrentSelectedColaborador();
    this.#awaitSelection();
    setStoredRecord(form, isStored);
    this.reads.serve(form);
    this.form.set(form);
    this.#events = form.events.subscribe(() => this.#announce());
  }

  /** Runs `check` after every change of value. Replaces an earlier `check`. */
  onValueChange(check: () => void): void {
    this.#values?.unsubscribe();
    this.#values = this.form().valueChanges.subscribe(check);
  }

  /** A copy of the form's values, lists included: some inputs change their list in place. */
  snapshot(): object {
    return copyValues(this.form()) as object;
  }

  markPristineIfAt(values: object | undefined): void {
    // The user is typing a text, which isn't part of the form's value yet.
    if (isTyped(this.form())) return;
    if (ObjectUtils.deepEquals(values, this.form().value)) this.form().markAsPristine();
  }

  getDomainValue(key: string, group?: string): string | undefined {
    const parent = group ? this.form().get(group) : this.form();
    const control = (parent instanceof FormArray ? parent.at(0) : parent)?.get(key);
    return fieldOf(control?.value, 'value') as string | undefined;
  }

  /**
   * Why the form can't be saved; "" if it can. With `part`, why the user can't go on from that step
   * of the form. `partName` replaces the names of the fields in this text.
   */
  heldBack(part?: AbstractControl, partName?: string): string {
    const [form, texts] = [this.form(), this.#texts()];
    const of = (names: string[]) => partName || [...new Set(names)].filter(Boolean).join(', ');
    if (this.submitting()) return texts.saving;
    for (const what of ['lost', 'awaited'] as const) {
      const names = this.reads.missing(what, part);
      if (names.length) return `${texts[what]} ${of(names)}`;
    }
    const unfinished = invalidIn(part ?? form, this.rules.unchecked());
    if (unfinished.length) {
      // The user knows the `upload` field by the label of its attach button.
      const labelOf = (key: string) =>
        (key === 'upload' && this.rules.getLabel('attachBtn')) || this.rules.getLabel(key) || '';
      return `${texts.complete} ${of(unfinished.map(labelOf)) || texts.someField}`;
    }
    return !part && this.rules.needsChange() && form.pristine ? texts.unchanged : '';
  }

  /**
   * Runs `take`, which writes the form's values into `record`, then `check`, which may stop the
   * save, then `send`. The form is locked meanwhile. Unless the server accepts, `record` gets its
   * former values back, since read mode shows it too. Resolves to `undefined` if nothing was sent.
   */
  async save<R extends { status: number }>(
    record: object,
    { take, check, send }: SaveSteps<R>,
  ): Promise<R | undefined> {
    const { reads } = this;
    const isUnderWay = this.submitting() || isTyped(this.form());
    if (isUnderWay || reads.missing('awaited').length || reads.missing('lost').length) {
      return undefined;
    }
    const save = (this.#save = { record, former: { ...record } });
    const isWanted = () => this.#save === save;
    const forEmployee = <T>(step: () => T) => this.#colleagues.actFor(this.#employee, step);
    let accepted = false;
    this.submitting.set(true);
    this.isPreparing.set(true);
    try {
      forEmployee(take);
      this.#view.markForCheck();
      if (check && !((await forEmployee(() => check(isWanted))) && isWanted())) return undefined;
      // The session was lost during the check. After the next sign-in, a message asks the user to
      // save again.
      if (this.#auth.held()) return undefined;
      this.isPreparing.set(false);
      const reply = await forEmployee(send);
      accepted = reply.status > 0;
      return reply;
    } finally {
      if (isWanted()) this.#end(accepted);
    }
  }

  /** Cancels a save whose request hasn't been sent yet. */
  giveUp(): void {
    if (this.isPreparing()) this.#end(false);
  }

  /**
   * The user may just have typed a colleague's name in the employee picker. If that search selects
   * the colleague, this form closes. So it can't be saved while the search is running.
   */
  #awaitSelection(): void {
    const { search } = this.#colleagues;
    if (!search) return;
    const read = () => search;
    this.reads.ask({ owner: this, target: this, name: this.#texts().employee }, read);
  }

  #end(accepted: boolean): void {
    const save = this.#save;
    this.#save = undefined;
    this.isPreparing.set(false);
    this.submitting.set(false);
    if (save && !accepted) restore(save.record, save.former);
    this.#view.markForCheck();
  }

  #state(): string {
    const form = untracked(this.form);
    return `${form.dirty} ${form.status} ${invalidIn(form)}`;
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

/** Copies the control's value: lists and groups are new, but contain the same files and records. */
export function copyValues(control: AbstractControl): unknown {
  const counts = (child: AbstractControl) => child.enabled || control.disabled;
  if (control instanceof FormArray) return control.controls.filter(counts).map(copyValues);
  if (control instanceof FormGroup) {
    const children = Object.entries(control.controls).filter(([, child]) => counts(child));
    return Object.fromEntries(children.map(([key, child]) => [key, copyValues(child)]));
  }
  return Array.isArray(control.value) ? [...control.value] : control.value;
}

/**
 * The keys of the invalid fields, including those in sub-forms and rows. A field marked by
 * `countOnceDrawn` is left out until it's rendered.
 */
function invalidIn(control: AbstractControl, except: readonly string[] = []): string[] {
  const key = keyOf(control);
  if (!control.invalid || except.includes(key) || !isDrawn(control)) return [];
  const isParent = control instanceof FormGroup || control instanceof FormArray;
  const children: AbstractControl[] = isParent ? Object.values(control.controls) : [];
  return [...(control.errors ? [key] : []), ...children.flatMap((one) => invalidIn(one, except))];
}

/** The control's key in its form. A row has the key of its list. */
function keyOf(control: AbstractControl): string {
  const { parent } = control;
  if (parent instanceof FormArray) return keyOf(parent);
  const siblings = Object.entries(parent?.controls ?? {});
  return siblings.find(([, sibling]) => sibling === control)?.[0] ?? '';
}

function restore(record: object, former: object): void {
  for (const key of Object.keys(record)) {
    if (!(key in former)) Reflect.deleteProperty(record, key);
  }
  Object.assign(record, former);
}
