import { BreakpointObserver } from '@angular/cdk/layout';
import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  viewChild,
  type AfterViewChecked,
} from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { DateAdapter } from '@angular/material/core';
import {
  MatDatepicker,
  MatDatepickerIntl,
  MatDatepickerModule,
} from '@angular/material/datepicker';
import { MatInputModule } from '@angular/material/input';
import type { Dayjs } from 'dayjs';
import { fromEvent, takeUntil } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { RepeatedPresses } from '@core/presses';
import { provideDateAdapter } from '@framework/dates/date-adapter';
import { KelNgDateService } from '@framework/dates/date-service';
import { dateMask } from '@framework/values/date-formats';
import { readTypedDate } from '@framework/values/typed-date';
import { isOfStoredRecord } from '@framework/view-config/proposals';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { KelNgValidatorsService } from '@framework/view-config/validation/validators-service';
import { asText } from '@framework/values/texts';
import { setByUser, whileBound } from '../control-binding';
import { FieldInput } from '../field-input';
import { asSwitch } from '../field-values';
import { FieldMarks } from '../marks/field-marks';
import { SelectOnFirstClick } from '../select-on-first-click';
import { calendarNames } from './calendar-names';
import { MONTH_MASK, YearMonthDateFormat } from './year-month-date-format';

const UNREADABLE = 'matDatepickerParse';
const TOO_EARLY = 'matDatepickerMin';

/**
 * A date, typed or picked from a calendar. It writes day.js values into the control, which may also
 * start with a text.
 */
@Component({
  selector: 'kel-ng-ui-datepicker',
  imports: [
    ReactiveFormsModule,
    MatDatepickerModule,
    MatInputModule,
    FieldMarks,
    KelNgValidationMsg,
    SelectOnFirstClick,
    YearMonthDateFormat,
  ],
  providers: [provideDateAdapter(), { provide: MatDatepickerIntl, useFactory: calendarNames }],
  templateUrl: './datepicker.html',
  host: { '(focusin)': 'enter()', '(focusout)': 'leave($event)' },
})
export class KelNgUiDatepicker extends FieldInput implements AfterViewChecked {
  /** The same as `label`. */
  readonly placeholder = input('', { transform: asText });
  /** The same as `required`. */
  readonly isRequired = input(false, { transform: asSwitch('isRequired') });
  readonly min = input<unknown>();
  readonly max = input<unknown>();
  /** The day at which the calendar opens while the control is empty. */
  readonly startAt = input<unknown>();
  /** "multi-year" makes it a month picker. */
  readonly startView = input<'month' | 'year' | 'multi-year'>();
  readonly age = input('', { transform: asText });
  /** A click into the box opens the calendar. Tab doesn't, so that the focus stays in the box. */
  readonly openOnPress = input(false, { transform: booleanAttribute });

  protected readonly picksMonth = computed(() => this.startView() === 'multi-year');
  protected readonly mask = computed(() => (this.picksMonth() ? MONTH_MASK : dateMask()));
  protected readonly digitsOnly = computed(() => !this.mask().includes('MMM'));
  protected readonly maskHint = computed(() => this.mask().replaceAll('Y', this.#yearLetter()));
  protected readonly openingDate = computed(() => this.#adapter.deserialize(this.startAt()));

  /**
   * The name of the calendar button. It includes the field's label, since a period has two such
   * buttons.
   */
  protected readonly toggleName = computed(() =>
    [this.#names.openCalendarLabel, this.placeholder() || this.label()].filter(Boolean).join(': '),
  );

  protected readonly presses = inject(RepeatedPresses);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #names = inject(MatDatepickerIntl);
  readonly #injector = inject(Injector);
  readonly #yearLetter = ownTexts({ pt: 'A', en: 'Y' });
  readonly #adapter = inject<DateAdapter<Dayjs>>(DateAdapter);
  readonly #screen = inject(BreakpointObserver);

  private readonly textBox = viewChild.required<ElementRef<HTMLInputElement>>('box');
  private readonly calendar = viewChild.required<MatDatepicker<Dayjs>>(MatDatepicker);
  private readonly marking = viewChild.required(SelectOnFirstClick);
  /** Whether the user is in this field for the first time. */
  #isFirstEntry = false;

  constructor() {
    super();
    // If the start of a period is moved past this end date, its error must show at once, although
    // the user hasn't been in this box.
    whileBound(this.controller, (control) => {
      const explain = () => {
        const typing = this.textBox().nativeElement.matches(':focus');
        if (!typing && control.hasError(TOO_EARLY)) control.markAsTouched();
      };
      explain();
      return control.events.subscribe(explain);
    });
  }

  /**
   * Shows a stored text that isn't a date, since a save sends it. Material would leave the box
   * empty.
   */
  ngAfterViewChecked(): void {
    const [{ value }, box] = [this.controller(), this.textBox().nativeElement];
    if (value && typeof value === 'string' && !box.value) {
      box.value = KelNgDateService.getDateStr(value);
    }
  }

  protected enter(): void {
    if (!this.calendar().opened) this.#isFirstEntry = this.controller().untouched;
  }

  /** Opens the calendar, and selects the text so that typing replaces the old date. */
  protected openAt(box: HTMLInputElement): void {
    box.select();
    this.calendar().open();
  }

  /**
   * Selects the whole date on the first click. While the control is empty, the box may contain a
   * text that isn't a date: the user wants to correct that, not replace it.
   */
  protected markDate(press: Event): void {
    if (!this.openOnPress() && this.controller().value) this.marking().mark(press);
  }

  /** Runs when the calendar has opened. If the user types, it closes and the keys go to the box. */
  protected onCalendarOpened(box: HTMLInputElement): void {
    this.presses.swallowRest();
    const calendar = this.calendar();
    const panel = document.querySelector<HTMLElement>('mat-datepicker-content')!;
    calendar.restoreFocus = true;
    afterNextRender(() => nameAsShown(panel), { injector: this.#injector });
    // Material emits nothing for a click on the day that is already selected. In a new record, that
    // click turns the proposed date into the user's choice.
    fromEvent(document, 'click', { capture: true })
      .pipe(takeUntil(calendar.closedStream))
      .subscribe(({ target }) => {
        const isSameDay = !!(target as Element).closest('mat-month-view [aria-pressed=true]');
        if (isSameDay && !isOfStoredRecord(this.controller())) this.controller().markAsDirty();
      });
    fromEvent<KeyboardEvent>(document, 'keydown', { capture: true })
      .pipe(takeUntil(calendar.closedStream))
      .subscribe(({ key }) => {
        if (!/^([^ ]|Backspace|Delete)$/.test(key)) return;
        // Otherwise the calendar would return the focus to its button while the user types.
        calendar.restoreFocus = false;
        // During its opening animation the calendar can't be closed, and would still take the
        // focus. So make it `inert`, and close it after the animation.
        panel.inert = true;
        panel.onanimationend = () => calendar.close();
        calendar.close();
        if (box.matches(':focus')) return;
        box.focus();
        // Select a complete date, so that typing replaces it. A half-typed one, for which the
        // control is empty, stays: the user is about to complete it.
        if (this.controller().value) box.select();
      });
  }

  protected leave({ relatedTarget }: FocusEvent): void {
    // The user has only switched to another window.
    if (this.marking().isIn()) return;
    this.#finish();
    if (this.calendar().opened || this.#host.contains(relatedTarget as Node)) this.#stay();
    else this.controller().markAsTouched();
  }

  protected comeBack(): void {
    // Material marks the control as touched when the calendar closes, but only after this event.
    queueMicrotask(() => this.#stay());
  }

  /** Reads a date like "5/3/20", which was refused while typing: "20" could have become "2026". */
  #finish(): void {
    const { value } = this.textBox().nativeElement;
    if (!this.controller().hasError(UNREADABLE)) return;
    const date = readTypedDate(value, { mask: this.mask() });
    if (date.isValid()) setByUser(this.controller(), date);
  }

  /**
   * Box, button and calendar are one field: going from one to another is no reason for an error.
   */
  #stay(): void {
    const isEmpty = !this.textBox().nativeElement.value;
    if (this.#isFirstEntry && isEmpty) this.controller().markAsUntouched();
  }

  protected onPhone(): boolean {
    return this.#screen.isMatched('(max-width: 599px), (max-height: 499px)');
  }

  /**
   * The error for a text that isn't a date. Without it, a required field would ask for a value,
   * since its control is empty.
   */
  protected unreadableMessage(): string | undefined {
    if (!this.controller().hasError(UNREADABLE)) return undefined;
    return KelNgValidatorsService.getValidatorErrorMessage(UNREADABLE, { mask: this.maskHint() });
  }

  /**
   * Adds the separator before the next digit once the day, month or year is complete: a phone's
   * number keys have no hyphen.
   */
  protected addSeparator({ key }: KeyboardEvent, box: HTMLInputElement): void {
    // Some phone keyboards don't name the key. No separator is added for them, since the cursor would
    // end up before the last digit. The user can type a date as digits alone.
    if (!/^\d$/.test(key) || box.selectionStart !== box.value.length) return;
    const parts = box.value.split(/[^\p{L}\d]/u);
    const [, token, separator] = [...this.mask().matchAll(/(\w+)(\W*)/g)][parts.length - 1] ?? [];
    if (separator && parts.at(-1)?.length === Math.max(token.length, 2)) box.value += separator;
  }

  protected pickYear(date: Dayjs): void {
    if (this.picksMonth())
      setByUser(this.controller(), this.#adapter.createDate(date.year(), 0, 1));
  }

  protected pickMonth(date: Dayjs, calendar: { close(): void }): void {
    if (!this.picksMonth()) return;
    setByUser(this.controller(), this.#adapter.createDate(date.year(), date.month(), 1));
    calendar.close();
  }
}

/**
 * Adds the visible text to the accessible name of the button above the days. Material's name says
 * only what the button does, but users of voice control say what they see.
 */
function nameAsShown(calendar: Element): void {
  const button = calendar.querySelector('.mat-calendar-period-button');
  if (!button) return;
  const shown = button.getAttribute('aria-describedby');
  button.id = `${shown}-button`;
  button.setAttribute('aria-labelledby', `${shown} ${button.id}`);
  button.removeAttribute('aria-describedby');
}
