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
  /**
   * The selected ranges of days. Each gets a row. If there is none, the form has one row for today.
   */
  days?: CalendarSelection;
  /** The view of the screen that opens the dialog. The forms load their own. */
  viewConfig?: ViewConfig;
  /** Instead of `days`: a prepared row, and the id of the record that it comes from. */
  card?: Row;
  id?: string | number;
}

/** The members of a request form that its dialog and `AddEvents` use. */
export type HostedRequestForm = SteppedRequestForm &
  Pick<RequestForm<object, object>, 'forms' | 'isVisible'>;

/**
 * The base of the request forms: a row and a step for each selected range of days, all sent
 * together. A form renders nothing by itself: the dialog renders its template `#row` for each step.
 */
@Directive()
export abstract class RequestForm<
  Row extends object,
  Request extends object,
> extends EditFormBase<Request> {
  readonly data = input.required<RequestDialogData<Row>>();
  /** Emits this form as soon as the dialog can show it. */
  readonly event = output<HostedRequestForm>();
  readonly forms = signal<StepperFormList>([]);

  override card = true;

  protected readonly employee = inject(RequestCalls).employee();
  protected abstract readonly listKey: keyof Request & string;
  /** The keys of a row's first and last day. */
  protected readonly periodKeys: readonly [string, string] = ['dataInicio', 'dataFim'];
  /**
   * Fields that depend on other values of their row, by key. While a function returns false, its
   * field is neither sent nor required. The template must hide it.
   */
  protected readonly onlyIf: Record<string, (row: FormGroup) => boolean> = {};
  protected readonly rowTemplate = viewChild.required<TemplateRef<unknown>>('row');
  /**
   * The rows of the form. This signal notifies after each change in the form, even if the rows are
   * the same as before.
   */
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

  /** Sets the rules up before the form is filled in, so that filling it in runs each rule once. */
  override childInit(): void {
    for (const row of this.rows()) this.#follow(row);
  }

  override setFormDefaultValues(): void {
    if (!this.rows().length) {
      // The view has none of this form's fields, so there is nothing to fill in.
      this.tellFailure();
      return this.dialogRef()?.close();
    }
    super.setFormDefaultValues();
    for (const row of this.rows()) this.#finish(row);
    this.forms.set(this.buildSteps());
    if (!this.waitsForList()) this.handOver();
  }

  /** A request can be sent without a change. */
  override needsChange(): boolean {
    return false;
  }

  /**
   * Without steps, nothing can be sent. After the user has chosen another kind of request, the
   * dialog keeps this form, without its steps, until the new one has loaded.
   */
  override temAlteracoes(): boolean {
    return !!this.forms().length && super.temAlteracoes();
  }

  override isEditMode(): boolean {
    return false;
  }

  /**
   * The title counts as visible even while it is editable: one kind of dialog only shows it if it
   * is "visible", the other if it is "editable".
   */
  override isVisible(key: string): boolean | '' {
    return key === 'Titulo' ? this.isViewVisible(key) : super.isVisible(key);
  }

  // The floating button belongs to the page behind the dialog.
  override resetFab(): void {}
  override configFab(): void {}

  protected setUpRules(_row: FormGroup): void {}

  /** Called when the row has its initial values. */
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
   * True if the dialog must not show the form before the request for a first list has ended. The
   * form must then call `handOver` itself, even if that request has failed.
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

  /** Runs `rule` when the value changes, and not when the control is merely validated again. */
  protected whenChanged<V>(row: FormGroup, key: keyof Row & string, rule: (value: V) => void) {
    row.controls[key]?.valueChanges
      .pipe(distinctUntilChanged(), takeUntilDestroyed(this.#lifetime))
      .subscribe(rule);
  }

  /** Whether the organisation neither hides nor locks the field. */
  protected mayBeFilled(key: string): boolean {
    return this.isViewVisible(key) && !!this.isEditable(key) && !this.isDisabled(key);
  }

  /**
   * For an empty field that the organisation hides or locks: if there is only one option, selects
   * it. Until the options have loaded, the form can't be sent.
   */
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

  /**
   * Tells screen readers when the form itself moves the end date, for example because the hours go
   * past midnight. The user may have left that field already.
   */
  #sayMoves(end: AbstractControl | null, key: string): void {
    end?.valueChanges
      .pipe(
        // A half-typed hour can move the date too, but mostly only for a moment.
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

  // Public API: organisations' own screens use these.

  /** Sets up the rules of a row that was added after the form has started. */
  onNewAdded(row: FormGroup): void {
    this.#follow(row);
    this.#finish(row);
  }
}
