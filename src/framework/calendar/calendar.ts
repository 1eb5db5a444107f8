import { NgComponentOutlet, NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  effect,
  EventEmitter,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
  type OnInit,
  type OutputEmitterRef,
  type TemplateRef,
  type Type,
} from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatPseudoCheckbox } from '@angular/material/core';
import { MatIcon } from '@angular/material/icon';
import { MatMenu, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { MatProgressBar } from '@angular/material/progress-bar';
import { MatTooltip } from '@angular/material/tooltip';
import dayjs, { type Dayjs } from 'dayjs';
import { ConfigService } from '@core/config/config-service';
import { injectDialog } from '@core/inject-dialog';
import { TourStep } from '@core/tour/tour-step';
import { ScreenSize } from '@framework/frame/screen/screen-size';
import { KelNgDateService } from '@framework/dates/date-service';
import { KelNgCalendarService } from './calendar-service';
import { daysText, injectCalendarTexts } from './events/calendar-texts';
import { EventStyles } from './events/event-styles';
import type { StyleMap } from './state/calendar-event';
import type { CalendarMode } from './state/calendar-options';
import { FREE, type CalendarDayCell } from './state/day-cells';
import { CalendarMonth } from './views/month';
import type { CalendarViewBase } from './views/view-base';
import { CalendarWeek } from './views/week';
import { CalendarWeekLandscape } from './views/week-landscape';
import { CalendarWeekPortrait } from './views/week-portrait';
import { CalendarYear } from './views/year';

/**
 * An entry of the filter menu, for one type of event. Types without an entry stay hidden, unless
 * `setNoTypes(true)` was called.
 */
export interface TimeEventTypeFilter {
  name: string;
  class: string;
  /** The `type` of its events. */
  ref: string;
  /** True by default. */
  checked?: boolean;
  style?: StyleMap;
}

/** In the order of the mode menu. */
const MODES = [
  { mode: 'W', unit: 'week', label: 'labelSemanal', period: 'labelSemana' },
  { mode: 'M', unit: 'month', label: 'labelMensal', period: 'labelMes' },
  { mode: 'Y', unit: 'year', label: 'labelAnual', period: 'labelAno' },
] as const;

/** The toolbar and the view of the current mode. Projected content appears between the two. */
@Component({
  selector: 'kel-ng-calendar',
  imports: [
    EventStyles,
    MatButton,
    MatIcon,
    MatIconButton,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
    MatProgressBar,
    MatPseudoCheckbox,
    MatTooltip,
    NgComponentOutlet,
    NgTemplateOutlet,
    TourStep,
  ],
  templateUrl: './calendar.html',
  styleUrl: './calendar.scss',
})
export class KelNgCalendar implements OnInit {
  /** Read once, at the start. */
  readonly filtros = input<TimeEventTypeFilter[] | undefined>([]);
  /** The object whose methods the next four inputs name: see `CalendarContextCallbacks`. */
  readonly context = input<object>();
  readonly eventClick = input<string>();
  readonly addClick = input<string>();
  readonly eventActionsClick = input<string>();
  readonly extraDetail = input<string>();
  readonly detailTemplate = input<TemplateRef<unknown>>();
  /** For the phone app: shows only the week. The parent component must also set the mode "W". */
  readonly weekOnly = input(false);

  readonly prevMonthEvent = output();
  readonly nextMonthEvent = output();
  readonly setMonthEvent = output();
  /** Emits when the year has changed, instead of the usual event, such as `nextMonthEvent`. */
  readonly setYearEvent = output();
  readonly viewChangeEvent = output();
  readonly yearChangeEvent = output();
  readonly #dialogResults = new EventEmitter<unknown>();
  readonly dialogClose = outputFromObservable(this.#dialogResults);

  readonly #service = inject(KelNgCalendarService);
  readonly #config = inject(ConfigService);
  readonly #screen = inject(ScreenSize);
  readonly #dialog = injectDialog();

  readonly viewName = 'kelCalendar';
  readonly calendar = computed(() => this.#service.getCalendar(), { equal: () => false });
  readonly months = this.#service.monthNames;
  readonly years = this.#service.yearsList;
  readonly calendarOptions = this.#service.calendarOptions;
  readonly eventTypes = computed(() => this.#service.getEventsTypesVisible());
  readonly filterList = signal<TimeEventTypeFilter[]>([]);
  readonly loaded = signal(false);
  day?: Dayjs;

  protected readonly monthsMenuTrigger = viewChild<MatMenuTrigger>('monthsTrigger');
  protected readonly yearsMenuTrigger = viewChild<MatMenuTrigger>('yearsTrigger');
  protected readonly filtersMenuTrigger = viewChild<MatMenuTrigger>('filtersTrigger');
  protected readonly texts = injectCalendarTexts();
  protected readonly modes = MODES;
  protected readonly isWide = this.#screen.isWide;
  protected readonly hasWeekSelector = computed(
    () => this.weekOnly() && this.#config.isAppMobile() && !this.isWide(),
  );
  readonly #mode = computed(() => MODES.find(({ mode }) => mode === this.#service.getMode()));

  protected readonly previousName = computed(() =>
    this.texts().step(this.showModeForToolTip(), this.calendarOptions().labelAnterior),
  );
  protected readonly nextName = computed(() =>
    this.texts().step(this.showModeForToolTip(), this.calendarOptions().labelSeguinte),
  );
  protected readonly shortMonth = computed(() => this.getCurrentMonth().slice(0, 3));
  protected readonly weekLabel = computed(() => {
    const { week } = this.calendar();
    const nameOf = ({ number, date }: CalendarDayCell) =>
      `${number} ${this.months()[date.month()].slice(0, 3)}`;
    return week.length ? `${nameOf(week[0])} - ${nameOf(week[6])}` : '';
  });
  /** The name of the shown period, which screen readers announce when it changes. */
  protected readonly period = computed(() => {
    const { startDate: date, endDate, monthName, year } = this.calendar();
    if (this.isWeek()) return daysText({ date, endDate }, this.texts());
    return this.isYear() ? String(year) : monthName + this.texts().of + year;
  });

  protected readonly view = computed((): Type<CalendarViewBase> | null => {
    if (this.isWeek() && this.isWide()) return CalendarWeek;
    if (this.isWeek() && this.hasWeekSelector()) {
      return this.#screen.alias() === 'xs' ? CalendarWeekPortrait : CalendarWeekLandscape;
    }
    if (this.weekOnly()) return null;
    if (this.isMonth()) return CalendarMonth;
    return this.isYear() && this.isWide() ? CalendarYear : null;
  });
  protected readonly viewInputs = computed(() => ({
    context: this.context(),
    eventClick: this.eventClick(),
    addClick: this.addClick(),
    eventActionsClick: this.eventActionsClick(),
    extraDetail: this.extraDetail(),
    detailTemplate: this.detailTemplate(),
    dialog: this.#dialog,
    dialogClose: this.#dialogResults,
  }));

  constructor() {
    // Without `weekOnly`, a narrow screen can only show the month, and has no menu for the mode.
    effect(() => {
      if (this.#mode() && !this.view() && !this.weekOnly()) untracked(() => this.showMonth());
    });
  }

  ngOnInit(): void {
    this.init();
  }

  init(): void {
    const name = this.calendarOptions().labelFilterFreeDay;
    const holidays = name ? [{ name, class: 'freeday', ref: FREE }] : [];
    this.filterList.set([...(this.filtros() ?? []), ...holidays]);
    for (const filter of this.filterList()) {
      this.#service.addEventTypeAttrs(
        filter.ref,
        filter.name,
        filter.name,
        filter.class,
        filter.checked,
      );
    }
    // If the grid was built earlier, it lacks the event types that have just been added.
    this.#service.rebuild();
    this.loaded.set(true);
  }

  setMode(mode: CalendarMode): void {
    this.#service.setMode(mode);
    this.viewChangeEvent.emit();
  }

  showMonth(): void {
    this.setMode('M');
  }

  isMonth(): boolean {
    return this.#service.getMode() === 'M';
  }
  isWeek(): boolean {
    return this.#service.getMode() === 'W';
  }
  isYear(): boolean {
    return this.#service.getMode() === 'Y';
  }

  showMode(): string | undefined {
    const label = this.#mode()?.label;
    return label && this.calendarOptions()[label];
  }

  showModeForToolTip(): string | undefined {
    const label = this.#mode()?.period;
    return label && this.calendarOptions()[label];
  }

  getCurrentMonth(): string {
    return this.calendar().monthName;
  }
  getCurrentYear(): number {
    return this.calendar().year;
  }

  previous(): void {
    this.#moveTo(this.#stepped(-1), this.prevMonthEvent);
  }
  next(): void {
    this.#moveTo(this.#stepped(1), this.nextMonthEvent);
  }
  gotoToday(): void {
    this.#moveTo(dayjs(), this.setMonthEvent);
  }
  setMonth(month: number): void {
    this.#moveTo(this.calendar().date.month(month), this.setMonthEvent);
  }

  /** The list of years may show "2025 - 2026", which goes to 2025. */
  setYear(year: number | string): void {
    this.#moveTo(this.calendar().date.year(parseInt(String(year))), this.setYearEvent);
    this.#service.setYearsList();
  }

  filterChange(ref: string): void {
    this.changeVisibleEvents(ref);
  }
  changeVisibleEvents(ref: string): void {
    this.#service.changeVisibleEvents(ref);
  }

  isEventTypeVisible(id: string): boolean {
    return this.#service.isEventTypeVisible(id);
  }
  getLoaderStatus(): boolean {
    return this.#service.getLoaderStatus();
  }
  limitCurrentYear(): boolean {
    return !!this.calendarOptions().limitCurrentYear;
  }

  /** Stops the click from reaching the menu, which would close. */
  protected tick(click: Event, ref: string): void {
    click.stopPropagation();
    this.filterChange(ref);
  }

  protected reveal(ref: string): void {
    if (!this.isEventTypeVisible(ref)) this.filterChange(ref);
  }

  #stepped(steps: number): Dayjs {
    return this.calendar().date.add(steps, this.#mode()?.unit ?? 'month');
  }

  #moveTo(date: Dayjs, withinTheYear: OutputEmitterRef<void>): void {
    const year = this.getCurrentYear();
    this.day = date;
    this.#service.setCalendarDate(date);
    (this.getCurrentYear() === year ? withinTheYear : this.setYearEvent).emit();
  }

  // Public API: organisations' own screens use these.

  showWeek(): void {
    this.setMode('W');
  }
  showYear(): void {
    this.setMode('Y');
  }

  /** Goes to a day of the same week, which here always runs from Sunday (0) to Saturday (6). */
  setDay(weekday: number): void {
    this.#moveTo(this.calendar().date.day(weekday), this.yearChangeEvent);
  }

  getEventsTypesVisible(): Record<string, boolean> {
    return this.eventTypes();
  }

  getDate(value: unknown, mask: string): string | undefined {
    dayjs.locale(this.#config.getLanguage());
    return value ? KelNgDateService.formatDateStatic(value, mask) : undefined;
  }
}
