import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import dayjs, { type Dayjs } from 'dayjs';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { whenPersonChanges } from '@core/user-session';
import type { DragSelectContainer } from './select/drag-select';
import type { CalendarEventInput, KelNgCalendarEvent } from './state/calendar-event';
import { calendarLocale } from './state/calendar-locale';
import {
  DEFAULT_OPTIONS,
  KelNgCalendarConfig,
  type KelNgCalendarOptions,
} from './state/calendar-options';
import {
  selectionRanges,
  type CalendarSelection,
  type CalendarSelectionItem,
} from './state/calendar-selection';
import {
  cellAt,
  cutStrip,
  dayMarks,
  dayTable,
  eventsByType,
  FAKE,
  FREE,
  padStrips,
  type CalendarDayCell,
  type CalendarState,
  type DayTable,
  type WorkDayRecord,
} from './state/day-cells';
import {
  clockText,
  dayKey,
  dayOf,
  minuteOfDay,
  monthRange,
  timeAt,
  utcDate,
  weekRange,
  yearRange,
  type DayRange,
} from './state/days';
import { KelNgCalendarEventService } from './state/event-store';
import { monthSlots, rankByType, sortByHour, startsInside, weekColumns } from './state/layouts';

type Events = KelNgCalendarEvent[];
type SelectContainer = DragSelectContainer<CalendarSelectionItem>;
type FakeSource = Pick<CalendarEventInput, 'date' | 'endDate'> & {
  HourStart?: string;
  HourEnd?: string;
};

const GRID_OF_MODE: Record<string, 'days' | 'week' | 'yearMonths'> = {
  M: 'days',
  W: 'week',
  Y: 'yearMonths',
};
const NO_EARLIEST_EVENT = { weekViewTop: 500 };
const endOf = (day: number) => utcDate(day).endOf('day');

/**
 * One calendar: its mode, date, grids and options. It makes no requests: a screen loads the events
 * between `getStartDate` and `getEndDate`, adds them, and calls `refreshCalendarData`. The views
 * then update by themselves, since `getCalendar` reads a signal.
 */
@Injectable()
export class KelNgCalendarService {
  readonly #store = inject(KelNgCalendarEventService);
  readonly #config = inject(ConfigService);
  readonly #defaults = ownTexts(DEFAULT_OPTIONS);
  readonly #holiday = ownTexts({ pt: 'Feriado', en: 'Public holiday' });
  readonly #hostOptions = signal<KelNgCalendarOptions>({});
  readonly #locale = signal(calendarLocale(this.#config.getLanguage()));

  readonly calendarVar: CalendarState = {
    date: dayjs(),
    monthName: '',
    year: 0,
    startDate: dayjs(),
    endDate: dayjs(),
    days: [],
    week: [],
    yearMonths: [],
    visibleTypes: [],
    nEvents: 100,
    nWeeks: [0, 1, 2, 3, 4],
    extraWeekDays: 2,
    earliestEvent: { weekViewTop: 0 },
  };
  readonly #calendar = signal(this.calendarVar, { equal: () => false });

  readonly mode = signal('');
  readonly yearsList = signal<(number | string)[]>([]);
  readonly weekDays = computed(() => this.#locale().weekDays);
  readonly weekDaysFull = computed(() => this.#locale().weekDaysFull);
  readonly weekDaysLetter = computed(() => this.#locale().weekDaysLetter);
  readonly monthNames = computed(() => this.#locale().monthNames);
  readonly monthsShort = computed(() => this.#locale().monthsShort);
  readonly calendarOptions = computed(() => ({ ...this.#defaults(), ...this.#hostOptions() }));
  /** While this is true, the calendar shows a progress bar. */
  readonly loaderStatus = signal(true);
  readonly dayClass = new Map<string, string>();
  /** When the calendar went to its date. */
  #wentAt = dayjs();
  startTime = timeAt(minuteOfDay(KelNgCalendarConfig.startTime) ?? 0);
  workDays?: DayTable;
  noWorkDays?: DayTable;
  dtsSelectContainer?: SelectContainer;
  earliestEvent: CalendarState['earliestEvent'] = NO_EARLIEST_EVENT;
  selectedDay?: Dayjs;

  constructor() {
    this.init();
    whenPersonChanges(() => {
      this.clearEvents();
      this.workDays = this.noWorkDays = undefined;
      this.init();
    });
    // The user may change the language on another screen, and this service isn't created again.
    effect(() => {
      if (this.#config.getLanguage() === untracked(this.#locale).language) return;
      untracked(() => {
        this.#readLocale();
        this.rebuild();
      });
    });
  }

  /** Goes back to today and the default mode, and uses the names of the current language. */
  init(): void {
    this.#readLocale();
    this.setCalendarDate(dayjs());
    this.setYearsList();
    this.setMode(this.calendarOptions().defaultMode ?? '');
    this.refreshCalendarData();
  }

  /** The new mode's grid is empty until the next rebuild. Setting the current mode does nothing. */
  setMode(mode: string): void {
    if (mode === this.mode()) return;
    this.mode.set(mode);
    this.clearSelection();
    if (GRID_OF_MODE[mode]) this.#change({ [GRID_OF_MODE[mode]]: [], ...this.#bounds() });
  }

  getMode(): string {
    return this.mode();
  }

  /**
   * Goes to today, unless the user has gone to another month (or week, or year) or selected days.
   * Compares periods, not days: the arrows may lead back to this month, but to another day of it.
   */
  followToday(): void {
    const { date } = this.calendarVar;
    const period = this.mode() === 'W' ? 'week' : this.mode() === 'Y' ? 'year' : 'month';
    // It counts as current if it was so when the user went there, or is so now.
    const isCurrent = [this.#wentAt, dayjs()].some((day) => date.isSame(day, period));
    if (isCurrent && !this.getDtsSelectedItems().length) this.setCalendarDate(dayjs());
  }

  setCalendarDate(date: Dayjs): void {
    this.#wentAt = dayjs();
    this.#change({ date, year: date.year() });
    this.refreshCalendarData();
  }

  /** Call this when a load has ended: it shows the stored events and hides the progress bar. */
  refreshCalendarData(): void {
    this.rebuild();
    this.inactivateLoader();
  }

  /** Builds the current mode's grid from the stored events. Doesn't hide the progress bar. */
  rebuild(): void {
    const { date, startDate } = this.calendarVar;
    this.#change({ monthName: this.getMonthName(date.month()), ...this.#bounds() });
    if (!startDate.isSame(this.calendarVar.startDate)) this.clearSelection();
    if (this.mode() === 'M') this.buildMonth();
    if (this.mode() === 'W') this.buildWeek();
    if (this.mode() === 'Y') this.buildYear();
  }

  getCalendar(): CalendarState {
    return this.#calendar();
  }
  getStartDate(): Dayjs {
    return this.calendarVar.startDate;
  }
  getEndDate(): Dayjs {
    return this.calendarVar.endDate;
  }

  getHours(): string[] {
    const start = minuteOfDay(this.startTime) ?? 0;
    return Array.from({ length: 24 }, (_, row) => clockText(start + row * 60));
  }

  getStartTime(): Dayjs {
    return this.startTime;
  }
  getMonthName(month: number): string {
    return this.monthNames()[month];
  }
  getMonthsList(): string[] {
    return this.monthNames();
  }
  getMonthsShort(): string[] {
    return this.monthsShort();
  }
  getWeekDaysList(): string[] {
    return this.weekDays();
  }
  getWeekDaysFull(): string[] {
    return this.weekDaysFull();
  }
  getWeekDaysLetter(): string[] {
    return this.weekDaysLetter();
  }

  setYearsList(): (number | string)[] {
    this.yearsList.set(KelNgCalendarConfig.yearsAround(this.calendarVar.year, dayjs().year()));
    return this.yearsList();
  }

  /** The event shows after the next rebuild. */
  addEvent(input: CalendarEventInput): void {
    input.startTime ??= this.startTime;
    this.#store.add(input);
  }

  readonly clearEvents = this.#store.clearEvents.bind(this.#store);
  readonly removeAllEventsData = this.#store.removeAllEventsData.bind(this.#store);
  readonly resetAllEvents = this.#store.resetAllEvents.bind(this.#store);
  readonly addEventType = this.#store.addEventType.bind(this.#store);
  readonly addEventTypeAttrs = this.#store.addEventTypeAttrs.bind(this.#store);
  readonly removeEventType = this.#store.removeEventType.bind(this.#store);
  readonly getEventsTypes = this.#store.getEventsTypes.bind(this.#store);
  readonly getEventsTypesVisible = this.#store.getEventsTypesVisible.bind(this.#store);
  readonly isEventTypeVisible = this.#store.isEventTypeVisible.bind(this.#store);
  readonly setNoTypes = this.#store.setNoTypes.bind(this.#store);

  changeVisibleEvents(id: string): void {
    this.#store.changeVisibleEvents(id, !this.getEventsTypesVisible()[id]);
    // The month view ranks only visible events, so the ranks change.
    if (this.mode() === 'M') this.buildMonth();
  }

  /** Holidays and rest days only show after `setNoWorkDays` has been called too. */
  setWorkDays(list?: WorkDayRecord[]): void {
    this.workDays = this.checkWorkDay(list);
  }
  setNoWorkDays(list?: WorkDayRecord[]): void {
    this.noWorkDays = this.checkNoWorkDay(list);
  }
  checkWorkDay(list?: WorkDayRecord[]): DayTable | undefined {
    return list && dayTable(list);
  }
  readonly checkNoWorkDay = this.checkWorkDay;

  getCalendarOptions(): KelNgCalendarOptions {
    return this.calendarOptions();
  }

  /** A key with the value `undefined` clears its option. */
  setCalendarOptions(options: KelNgCalendarOptions): void {
    this.#hostOptions.update((held) => ({ ...held, ...options }));
  }

  activateLoader(): void {
    this.loaderStatus.set(true);
  }
  inactivateLoader(): void {
    this.loaderStatus.set(false);
  }
  getLoaderStatus(): boolean {
    return this.loaderStatus();
  }

  setDtsSelectContainer(container?: SelectContainer): void {
    this.dtsSelectContainer = container;
  }
  updateDtsSelectContainer(): void {
    this.dtsSelectContainer?.update();
  }

  getDtsSelectedItems(items = this.dtsSelectContainer?.selectedItems() ?? []): CalendarSelection {
    return selectionRanges(items);
  }

  /**
   * A change of period or mode clears the selection by itself. Screens only call this after saving
   * a request, and when another employee is selected.
   */
  clearSelection(): void {
    this.dtsSelectContainer?.clearSelection();
  }

  buildMonth(): void {
    this.#change({ days: this.makeMonth(this.calendarVar.date) });
  }

  buildWeek(): void {
    const week = this.makeWeek(this.getWeekStartDate(), this.calendarVar.date.month(), 0);
    const seen = this.earliestEvent !== NO_EARLIEST_EVENT;
    this.#change({ week, earliestEvent: seen ? this.earliestEvent : { weekViewTop: 0 } });
  }

  buildYear(): void {
    const january = this.getYearStart();
    const months = this.monthNames().map((_, month) => this.makeMonth(january.month(month)));
    if (!this.#inStrips()) return this.#change({ yearMonths: months });
    const visibleTypes = this.getEventsTypes().filter(({ id }) => id !== FREE);
    this.#change({
      yearMonths: padStrips(months),
      visibleTypes,
      nEvents: 100 / visibleTypes.length,
    });
  }

  makeMonth(date: Dayjs): CalendarDayCell[] {
    const [first, last] = monthRange(date, this.#locale().firstWeekday);
    const cells = Array.from({ length: (last - first + 1) / 7 }, (_, row) =>
      this.makeWeek(utcDate(first + row * 7), date.month(), row),
    ).flat();
    return this.#inStrips() ? cutStrip(cells) : cells;
  }

  makeWeek(firstDay: Dayjs, month: number, row: number): CalendarDayCell[] {
    const today = dayOf(dayjs());
    return this.weekDays().map((_, column) => {
      const day = dayOf(firstDay) + column;
      const cell = cellAt(day, { month, row }, this.#locale());
      const { holidayName, ...marks } = dayMarks(cell.key, this.workDays, this.noWorkDays);
      if (marks.isFreeDay) this.#addHoliday(cell, holidayName);
      const events = this.sortEvents(this.#store.eventsOn(day), column);
      return {
        ...cell,
        ...marks,
        isToday: day === today,
        classDay: this.dayClass.get(cell.key),
        numEvents: events.length,
        events,
        eventType: this.#inStrips() ? eventsByType(events, this.getEventsTypes()) : undefined,
      };
    });
  }

  sortEvents(list: Events, column: number): Events {
    this.sortByHour(list);
    if (this.mode() === 'M') return this.sortMonthView(list, column);
    return this.mode() === 'W' ? this.sortWeekView(list) : this.sortAnualView(list);
  }

  readonly sortByHour = sortByHour;
  readonly checkOverlap = startsInside;

  /**
   * Ranks the visible events of a day for the month view, which shows only the first few. An event
   * of several days keeps its rank from the day before, if that is free. On a week's first day, it
   * takes the rank of three days before, since it may skip the weekend. Hidden events come last.
   */
  sortMonthView(list: Events, column: number): Events {
    const shown = list.filter((event) => this.#isShown(event));
    if (!shown.length) return [...list];
    const before = this.#eventsDaysEarlier(shown[0], column ? 1 : 3);
    const lines = monthSlots(
      shown,
      before.filter((event) => this.#isShown(event)),
    );
    return [...lines, ...list.filter((event) => !this.#isShown(event))];
  }

  sortWeekView(list: Events): Events {
    weekColumns(this.sortAnualView(list), this.#threshold());
    const first = list.find(({ weekViewTop }) => weekViewTop !== undefined);
    if (Number(first?.weekViewTop) < Number(this.earliestEvent.weekViewTop)) {
      this.earliestEvent = first ?? this.earliestEvent;
    }
    return list;
  }

  sortAnualView(list: Events): Events {
    return rankByType(list, this.getEventsTypes());
  }

  getWeekStartDate(): Dayjs {
    return utcDate(this.#range('W')[0]);
  }
  getYearStart(): Dayjs {
    return utcDate(this.#range('Y')[0]);
  }

  #range(mode: string): DayRange {
    const { date } = this.calendarVar;
    const { firstWeekday } = this.#locale();
    if (mode === 'Y') return yearRange(date);
    return mode === 'W' ? weekRange(dayOf(date), firstWeekday) : monthRange(date, firstWeekday);
  }

  /** An unknown mode leaves the range as it was. */
  #bounds(): Partial<CalendarState> {
    if (!GRID_OF_MODE[this.mode()]) return {};
    const [first, last] = this.#range(this.mode());
    return { startDate: utcDate(first), endDate: endOf(last) };
  }

  #change(changes: Partial<CalendarState>): void {
    this.#calendar.set(Object.assign(this.calendarVar, changes));
  }

  #readLocale(): void {
    const language = this.#config.getLanguage();
    dayjs.locale(language);
    this.#locale.set(calendarLocale(language));
  }

  #inStrips(): boolean {
    return this.mode() === 'Y' && !this.#config.getConfigValue('calendarOldVersion');
  }

  #isShown({ type }: KelNgCalendarEvent): boolean {
    return type === FAKE || this.isEventTypeVisible(type);
  }

  #threshold(): number {
    return this.calendarOptions().eventOverlapThreshold ?? 0;
  }

  #eventsDaysEarlier(event: KelNgCalendarEvent, days: number): Events {
    return this.#store.eventsOn(dayOf(event.thisDayDate) - days);
  }

  #addHoliday({ date, key }: Pick<CalendarDayCell, 'date' | 'key'>, description?: string): void {
    const shortDescription = this.#holiday();
    this.#store.addFeriado({
      date,
      endDate: date,
      description,
      shortDescription,
      class: 'freeday',
      state: 'APR',
      key: FREE + key,
      type: FREE,
    });
  }

  // Public API: organisations' own screens use these.

  /** The weekdays' first letters, from Sunday on in any language. */
  getMomentWeekDaysLetter(): string[] {
    const { weekDaysLetter, firstWeekday } = this.#locale();
    return weekDaysLetter.map((_, weekday) => weekDaysLetter[(weekday - firstWeekday + 7) % 7]);
  }

  getYearsList(): (number | string)[] {
    return this.yearsList();
  }

  /** A placeholder with the rank `slot + offset` in the month view. It is not stored. */
  createFakeEvent(slot: number, offset: number, source: FakeSource): KelNgCalendarEvent {
    const { date, endDate, HourStart: startHour, HourEnd: endHour } = source;
    const texts = {
      description: FAKE,
      shortDescription: FAKE,
      key: FAKE,
      type: FAKE,
      status: FAKE,
    };
    const input = { date, endDate, startHour, endHour, startTime: this.startTime, ...texts };
    return Object.assign(this.#store.initializeEvent(input), {
      isFirstDay: true,
      isLastDay: true,
      thisDay: dayKey(dayOf(date)),
      monthSort: slot + offset,
    });
  }

  getCalendarOptionsVal<K extends keyof KelNgCalendarOptions>(key: K): KelNgCalendarOptions[K] {
    return this.calendarOptions()[key];
  }

  addDayClass(css: string, day: Dayjs): void {
    this.dayClass.set(dayKey(dayOf(day)), css);
  }

  countSameHourEvents(list: Events, top: number): number {
    return list.filter(({ weekViewTop = NaN }) => Math.abs(weekViewTop - top) <= this.#threshold())
      .length;
  }

  getPreviousDayEvent(event: KelNgCalendarEvent, daysBack: number): KelNgCalendarEvent | undefined {
    return this.#eventsDaysEarlier(event, daysBack).find(({ key }) => key === event.key);
  }

  checkPreviousDayIndex(slot: number, event: KelNgCalendarEvent, daysBack: number): boolean {
    return this.#eventsDaysEarlier(event, daysBack).some(({ monthSort }) => monthSort === slot);
  }

  setStartTime(time: Dayjs): void {
    this.startTime = time;
  }
  getWorkDays(): DayTable | undefined {
    return this.workDays;
  }
  getNoWorkDays(): DayTable | undefined {
    return this.noWorkDays;
  }
  getDayClass(day: Dayjs): string | undefined {
    return this.dayClass.get(dayKey(dayOf(day)));
  }
  setSelectedDay(day?: Dayjs): void {
    this.selectedDay = day;
  }
  getSelectedDay(): Dayjs | undefined {
    return this.selectedDay;
  }

  getCalendarStartDate(): Dayjs {
    return utcDate(this.#range('M')[0]);
  }
  getCalendarEndDate(): Dayjs {
    return endOf(this.#range('M')[1]);
  }
  getWeekEndDate(): Dayjs {
    return endOf(this.#range('W')[1]);
  }
  getYearEnd(): Dayjs {
    return endOf(this.#range('Y')[1]);
  }
}
