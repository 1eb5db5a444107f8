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
  /** False keeps the record back. `isWanted` tells whether the user has cancelled meanwhile. */
  check?(isWanted: () => boolean): Promise<boolean>;
  send(): Promise<R>;
}

/** What a form's screen says about it. */
interface FormRules {
  getLabel(key: string): string | false;
  needsChange(): boolean;
  unchecked(): readonly string[];
}

/**
 * What the two form bases share: a form that templates can follow, the one answer to whether it may
 * be sent, and its way to the server. Make it in an injection context.
 */
export class RecordForm implements UnsavedForm {
  forget?: () => void;
  /** Set again after each change of value, validity or dirtiness, so whatever reads it follows. */
  readonly form = signal<FormGroup>(new FormGroup({}), { equal: () => false });
  readonly submitting = signal(false);
  /** From the press until the request itself goes out: so long, the user can still cancel it. */
  readonly isPreparing = signal(false);
  /** What the request depends on. */
  readonly reads = new FormReads();

  readonly #texts = ownTexts({
    pt: {
      saving: 'A gravar…',
      lost: 'Não foi possível ler:',
      awaited: 'À espera de:',
      complete: 'Para gravar, complete:',
      someField: 'os campos em falta',
      unchanged: 'Ainda não há alterações.',
      employee: 'Colaborador',
    },
    en: {
      saving: 'Saving…',
      lost: 'Could not be read:',
      awaited: 'Waiting for:',
      complete: 'To save, complete:',
      someField: 'the missing fields',
      unchanged: 'No changes yet.',
      employee: 'Employee',
    },
  });
  readonly #auth = inject(AuthService);
  readonly #colleagues = inject(KelColaboradorService);
  /** Who was selected when the form was opened. Its request is about nobody else, but for `openFor`. */
  #employee = '';
  /** Draws the screen again after a record was changed in place, which no signal tells. */
  readonly #view = inject(ChangeDetectorRef);
  #announcedState = this.#state();
  #save?: { record: object; former: object };
  #events?: Subscription;
  #values?: Subscription;

  constructor(private readonly rules: FormRules) {
    inject(LeaveQuestion);
    holdWhileUnsaved(this);
    holdSessionWhile(this.submitting);
    // Controls switched, validated or drawn without an event are found out here.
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
    // A text that is being typed is not among the values yet.
    if (isTyped(this.form())) return;
    if (ObjectUtils.deepEquals(values, this.form().value)) this.form().markAsPristine();
  }

  getDomainValue(key: string, group?: string): string | undefined {
    const parent = group ? this.form().get(group) : this.form();
    const control = (parent instanceof FormArray ? parent.at(0) : parent)?.get(key);
    return fieldOf(control?.value, 'value') as string | undefined;
  }

  /**
   * Why the form may not be sent, in words; "" when it may. Every button asks this. Of a `part`, why
   * the user can't go on from it; one that doesn't show is `called` by its title.
   */
  heldBack(part?: AbstractControl, called?: string): string {
    const [form, texts] = [this.form(), this.#texts()];
    const of = (names: string[]) => called || [...new Set(names)].filter(Boolean).join(', ');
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
   * The press is the moment: `take` writes the form's values into the record at once, and until the
   * end the form is locked. `check` may still keep the record back. Read mode shows that same
   * record, so it gets its former values back unless the server accepts. The result is `undefined`
   * when nothing was sent.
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
      // The session was lost during the check. Once the user has signed in again, they read that
      // they must send the record again.
      if (this.#auth.held()) return undefined;
      this.isPreparing.set(false);
      const reply = await forEmployee(send);
      accepted = reply.status > 0;
      return reply;
    } finally {
      if (isWanted()) this.#end(accepted);
    }
  }

  /** Ends a save that has sent nothing yet. */
  giveUp(): void {
    if (this.isPreparing()) this.#end(false);
  }

  /**
   * The user may have typed a colleague's name, whose search still runs. If its end selects that
   * colleague, this form goes, so it can't be saved before.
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

/** The keys of the invalid fields that the form has drawn, in sub-forms and rows too. */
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
