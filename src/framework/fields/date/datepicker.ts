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
import { MarkedAtPress } from '../marked-at-press';
import { calendarNames } from './calendar-names';
import { MONTH_MASK, YearMonthDateFormat } from './year-month-date-format';

const UNREADABLE = 'matDatepickerParse';
const TOO_EARLY = 'matDatepickerMin';

/** A date, typed or picked from a calendar. The control gets a day.js value, and may hold a text. */
@Component({
  selector: 'kel-ng-ui-datepicker',
  imports: [
    ReactiveFormsModule,
    MatDatepickerModule,
    MatInputModule,
    FieldMarks,
    KelNgValidationMsg,
    MarkedAtPress,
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
  /** Where the calendar opens while the control is empty. */
  readonly startAt = input<unknown>();
  /** "multi-year" makes it a month picker. */
  readonly startView = input<'month' | 'year' | 'multi-year'>();
  readonly age = input('', { transform: asText });
  /** A press into the box opens the calendar. The Tab key never does: it would throw the focus about. */
  readonly openOnPress = input(false, { transform: booleanAttribute });

  protected readonly picksMonth = computed(() => this.startView() === 'multi-year');
  protected readonly mask = computed(() => (this.picksMonth() ? MONTH_MASK : dateMask()));
  protected readonly digitsOnly = computed(() => !this.mask().includes('MMM'));
  protected readonly maskHint = computed(() => this.mask().replaceAll('Y', this.#yearLetter()));
  protected readonly openingDate = computed(() => this.#adapter.deserialize(this.startAt()));

  /** A period has two such buttons, so each bears its field's name. */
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
  private readonly marking = viewChild.required(MarkedAtPress);
  /** The user has never left this field. */
  #isNew = false;

  constructor() {
    super();
    // The period's start may have moved past this date, whose box the user then never left.
    whileBound(this.controller, (control) => {
      const explain = () => {
        const typing = this.textBox().nativeElement.matches(':focus');
        if (!typing && control.hasError(TOO_EARLY)) control.markAsTouched();
      };
      explain();
      return control.events.subscribe(explain);
    });
  }

  /** Material leaves the box empty for a stored text that is no date. It is shown as it goes out. */
  ngAfterViewChecked(): void {
    const [{ value }, box] = [this.controller(), this.textBox().nativeElement];
    if (value && typeof value === 'string' && !box.value) {
      box.value = KelNgDateService.getDateStr(value);
    }
  }

  protected enter(): void {
    if (!this.calendar().opened) this.#isNew = this.controller().untouched;
  }

  /** What is typed then takes the place of the former date. */
  protected openAt(box: HTMLInputElement): void {
    box.select();
    this.calendar().open();
  }

  /** An unreadable text that was typed leaves no value: it is there to be corrected. */
  protected markDate(press: Event): void {
    if (!this.openOnPress() && this.controller().value) this.marking().mark(press);
  }

  /** Who goes on typing means the box: there each letter lands, and the calendar goes. */
  protected follow(box: HTMLInputElement): void {
    this.presses.swallowRest();
    const calendar = this.calendar();
    const panel = document.querySelector<HTMLElement>('mat-datepicker-content')!;
    calendar.restoreFocus = true;
    afterNextRender(() => nameAsShown(panel), { injector: this.#injector });
    // Material says nothing of a press on the day that a new record begins with, but it is now the
    // user's choice.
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
        // It would give the focus back to its button, after the next letter.
        calendar.restoreFocus = false;
        // While it still opens, which takes a slow device its time, Material has yet to give it the
        // focus, and doesn't close it.
        panel.inert = true;
        panel.onanimationend = () => calendar.close();
        calendar.close();
        if (box.matches(':focus')) return;
        box.focus();
        // The calendar's button has marked nothing. What is only half typed goes on.
        if (this.controller().value) box.select();
      });
  }

  protected leave({ relatedTarget }: FocusEvent): void {
    this.#finish();
    if (this.calendar().opened || this.#host.contains(relatedTarget as Node)) this.#stay();
    else this.controller().markAsTouched();
  }

  protected comeBack(): void {
    // Material takes a closed calendar for a field that was left, and says so after this.
    queueMicrotask(() => this.#stay());
  }

  /** A year of two digits needs no more waiting for the rest of it. */
  #finish(): void {
    const { value } = this.textBox().nativeElement;
    if (!this.controller().hasError(UNREADABLE)) return;
    const date = readTypedDate(value, { mask: this.mask() });
    if (date.isValid()) setByUser(this.controller(), date);
  }

  /** Box, button and calendar are one field: going from one to another is no reason for an error. */
  #stay(): void {
    const isEmpty = !this.textBox().nativeElement.value;
    if (this.#isNew && isEmpty) this.controller().markAsUntouched();
  }

  protected onPhone(): boolean {
    return this.#screen.isMatched('(max-width: 599px), (max-height: 499px)');
  }

  /** An unreadable text leaves the control empty, but "required" is not what is wrong with it. */
  protected unreadableMessage(): string | undefined {
    if (!this.controller().hasError(UNREADABLE)) return undefined;
    return KelNgValidatorsService.getValidatorErrorMessage(UNREADABLE, { mask: this.maskHint() });
  }

  /** A phone's number keys have no hyphen: a digit that follows a full part brings the separator. */
  protected addSeparator({ key }: KeyboardEvent, box: HTMLInputElement): void {
    // A phone's keyboard may commit text instead, and names no key. It then puts the cursor where it
    // reckons it, before the last digit. Digits alone are read as well.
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

/** Material names this button only for what it does, but whoever speaks to their device says what shows. */
function nameAsShown(calendar: Element): void {
  const button = calendar.querySelector('.mat-calendar-period-button');
  if (!button) return;
  const shown = button.getAttribute('aria-describedby');
  button.id = `${shown}-button`;
  button.setAttribute('aria-labelledby', `${shown} ${button.id}`);
  button.removeAttribute('aria-describedby');
}
