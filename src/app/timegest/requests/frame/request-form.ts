import { LiveAnnouncer } from '@angular/cdk/a11y';
import {
  computed,
  DestroyRef,
  Directive,
  DOCUMENT,
  inject,
  input,
  output,
  signal,
  viewChild,
  type Signal,
  type TemplateRef,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormArray, type AbstractControl, type FormGroup } from '@angular/forms';
import { debounceTime, distinctUntilChanged, map, skip, startWith } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import type { CalendarSelection } from '@framework/calendar/state/calendar-selection';
import type {
  RequestDialogData as HostData,
  SteppedRequestForm,
} from '@framework/fields/stepper/stepper-form-dialog';
import type { StepperFormList } from '@framework/fields/stepper/stepper-form-entry';
import { followStart } from '@framework/records/follow-answer';
import { EditFormBase } from '@framework/screens/bases/edit-form-base';
import { switchControl } from '@framework/view-config/switched-fields';
import type { ViewConfig } from '@framework/view-config/view-config';
import { RequestCalls } from './request-calls';
import { maskedDay, periodsOf, stepTitle, todayPeriod, type Period } from './request-rows';

export interface RequestDialogData<Row = unknown> extends HostData {
  /** One row for each range; one for today when it is empty. */
  days?: CalendarSelection;
  /** The opener's. The forms load their own. */
  viewConfig?: ViewConfig;
  /** In place of `days`: a ready row, and the id of the record that it comes from. */
  card?: Row;
  id?: string | number;
}

/** What the dialogs and the picker know of the form in them. */
export type HostedRequestForm = SteppedRequestForm &
  Pick<RequestForm<object, object>, 'forms' | 'isVisible'>;

/**
 * What the request forms share: a row and a step for each selected range, all sent at once. A form
 * draws nothing itself: its dialog draws its template `#row` once for each step.
 */
@Directive()
export abstract class RequestForm<
  Row extends object,
  Request extends object,
> extends EditFormBase<Request> {
  readonly data = input.required<RequestDialogData<Row>>();
  /** The form itself, once its dialog can show it. */
  readonly event = output<HostedRequestForm>();
  readonly forms = signal<StepperFormList>([]);

  override card = true;

  /** Whom the request is for. */
  protected readonly employee = inject(RequestCalls).employee();
  protected abstract readonly listKey: keyof Request & string;
  /** The keys of a row's first and last day. */
  protected readonly periodKeys: readonly [string, string] = ['dataInicio', 'dataFim'];
  /** By key, whether a row's own values call for the field. Else it is hidden, not sent and not required. */
  protected readonly onlyIf: Record<string, (row: FormGroup) => boolean> = {};
  protected readonly rowTemplate = viewChild.required<TemplateRef<unknown>>('row');
  /** Told anew after each change in the form. */
  protected readonly rows: Signal<FormGroup[]> = computed(
    () => {
      const list = this.form().get(this.listKey);
      return list instanceof FormArray ? (list.controls as FormGroup[]) : [];
    },
    { equal: () => false },
  );

  readonly #config = inject(ConfigService);
  readonly #lifetime = inject(DestroyRef);
  readonly #page = inject(DOCUMENT);
  readonly #announcer = inject(LiveAnnouncer);
  readonly #cannotSend = ownTexts({
    pt: 'Ocorreu um erro a processar o seu pedido',
    en: 'An error occurred while processing your request',
  });

  protected abstract rowFor(period: Period): Row;
  protected abstract requestOf(rows: Row[]): Request;

  override childConfigView(): void {
    const { days, card } = this.data();
    const rows = days ? periodsOf(days).map((period) => this.rowFor(period)) : card ? [card] : [];
    this.content.set(this.requestOf(rows.length ? rows : [this.rowFor(todayPeriod())]));
  }

  /** The rules stand before the values, so that filling the form runs each of them once. */
  override childInit(): void {
    for (const row of this.rows()) this.#follow(row);
  }

  override setFormDefaultValues(): void {
    if (!this.rows().length) {
      // Its view shows none of its fields, so there is nothing to fill in.
      this.tellFailure();
      return this.dialogRef()?.close();
    }
    super.setFormDefaultValues();
    for (const row of this.rows()) this.#finish(row);
    this.forms.set(this.buildSteps());
    if (!this.waitsForList()) this.handOver();
  }

  /** A request needs no change to be sent. */
  override needsChange(): boolean {
    return false;
  }

  /** Nothing may go out before the steps show: the host's dialog may still hold another kind of request. */
  override temAlteracoes(): boolean {
    return !!this.forms().length && super.temAlteracoes();
  }

  override isEditMode(): boolean {
    return false;
  }

  /** One dialog shows the title while it is editable, the other while it is "visible". */
  override isVisible(key: string): boolean | '' {
    return key === 'Titulo' ? this.isViewVisible(key) : super.isVisible(key);
  }

  // The floating button stays the calendar's.
  override resetFab(): void {}
  override configFab(): void {}

  protected setUpRules(_row: FormGroup): void {}

  /** Runs once the row has its values. */
  protected finishRow(_row: FormGroup): void {}

  protected buildSteps(): StepperFormList {
    return this.rows().map((group, index) => ({
      title: stepTitle(index, this.labelText('phase'), this.#config.getLanguage()),
      group,
      template: this.rowTemplate(),
      optional: false,
    }));
  }

  /**
   * Whether the dialog shows the form only with a first list. The form then calls `handOver`
   * itself, with each list that arrives.
   */
  protected waitsForList(): boolean {
    return false;
  }

  protected handOver(): void {
    if (!this.#lifetime.destroyed) this.event.emit(this);
  }

  protected tellFailure(): void {
    this.handleMessageNotification(this.#cannotSend(), 0);
  }

  /** A control also announces its old value when it is merely checked again; that is no change. */
  protected whenChanged<V>(row: FormGroup, key: keyof Row & string, rule: (value: V) => void) {
    row.controls[key]?.valueChanges
      .pipe(distinctUntilChanged(), takeUntilDestroyed(this.#lifetime))
      .subscribe(rule);
  }

  /** Whether the organisation neither hides nor locks the field. */
  protected mayBeFilled(key: string): boolean {
    return this.isViewVisible(key) && !!this.isEditable(key) && !this.isDisabled(key);
  }

  /** What the organisation hides or locks, nobody can choose: the row takes an only choice, and waits for it. */
  protected takeOnly<V>(
    row: FormGroup,
    key: keyof Row & string,
    read: () => Promise<V[]>,
    scope: () => string = () => 'all',
  ): void {
    const control = row.controls[key];
    if (!control) return;
    this.reads.takeOnly(row, control, { name: this.labelText(key), about: scope, read });
  }

  #finish(row: FormGroup): void {
    const [start, end] = this.periodKeys;
    const hours = [row.get('horaInicio'), row.get('horaFim')];
    followStart(row.get(start), row.get(end), hours);
    this.finishRow(row);
    this.#sayMoves(row.get(end), end);
  }

  /** The end stands before the hours that move it: a screen reader has passed it by then. */
  #sayMoves(end: AbstractControl | null, key: string): void {
    end?.valueChanges
      .pipe(
        // A half-typed hour moves it too, and mostly back again.
        debounceTime(1000),
        startWith(end.value),
        map(maskedDay),
        distinctUntilChanged(),
        skip(1),
        takeUntilDestroyed(this.#lifetime),
      )
      .subscribe((day) => {
        const isAtIt = this.#page.activeElement?.id.startsWith(key);
        if (end.dirty || isAtIt || !this.isViewVisible(key)) return;
        void this.#announcer.announce(`${this.labelText(key)}: ${day}`);
      });
  }

  #follow(row: FormGroup): void {
    const showFields = () => {
      for (const [key, isCalledFor] of Object.entries(this.onlyIf)) {
        switchControl(row.get(key), isCalledFor(row), { emitEvent: false });
      }
    };
    row.valueChanges.pipe(takeUntilDestroyed(this.#lifetime)).subscribe(showFields);
    this.setUpRules(row);
  }

  // For hosts: nothing here calls these.

  /** For a row that comes after the start. */
  onNewAdded(row: FormGroup): void {
    this.#follow(row);
    this.#finish(row);
  }
}
