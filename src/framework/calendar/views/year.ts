import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  EnvironmentInjector,
  inject,
  output,
} from '@angular/core';
import type { Dayjs } from 'dayjs';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { RepeatedPresses } from '@core/presses';
import { TourStep } from '@core/tour/tour-step';
import { listed } from '../events/calendar-texts';
import { eventsort } from '../events/event-pipes';
import { SharedTip } from '../events/shared-tip';
import { inWeeks, isSameBand } from '../events/shown-events';
import { DragSelectContainer, DragSelectItem } from '../select/drag-select';
import type { CalendarEventType, KelNgCalendarEvent } from '../state/calendar-event';
import type { CalendarSelectionItem } from '../state/calendar-selection';
import { FREE, YEAR_COLUMNS, type CalendarDayCell, type FillerCell } from '../state/day-cells';
import { CalendarViewBase } from './view-base';

const isDay = (cell?: CalendarDayCell | FillerCell): cell is CalendarDayCell =>
  !!cell && 'date' in cell;

/** The year: a strip for each month, or with `calendarOldVersion` twelve small grids. */
@Component({
  selector: 'calendar-year',
  imports: [DragSelectContainer, DragSelectItem, KelNgUiPreloader, SharedTip, TourStep],
  templateUrl: './year.html',
  styleUrls: ['./year-strips.scss', './year-tiles.scss'],
})
export class CalendarYear extends CalendarViewBase {
  readonly setMonthEvent = output();
  readonly yearChangeEvent = output();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #outlivingInjector = inject(EnvironmentInjector);
  readonly #presses = inject(RepeatedPresses);

  readonly version = this.config.getConfigValue('calendarOldVersion') ? 1 : 2;
  day?: Dayjs;

  override readonly months = computed(() =>
    this.screen.alias() === 'md' ? this.service.getMonthsShort() : this.service.getMonthsList(),
  );
  override readonly weekDays = computed(() => {
    const size = this.screen.alias();
    const inLetters = size === 'md' || (this.version === 1 && size !== 'lg');
    return inLetters ? this.service.getWeekDaysLetter() : this.service.getWeekDaysList();
  });

  protected readonly isBuilt = computed(() => this.calendar().yearMonths.length > 0);
  /** For each column, the index of its weekday in `weekDays`. */
  protected readonly columns = computed(() => {
    const { nWeeks, extraWeekDays } = this.calendar();
    return Array.from({ length: nWeeks.length * 7 + extraWeekDays }, (_, column) => column % 7);
  });
  protected readonly strips = computed(() =>
    this.calendar().yearMonths.map((cells, month) => this.#strip(cells, month)),
  );
  protected readonly tiles = computed(() =>
    this.calendar().yearMonths.map((cells, month) =>
      inWeeks(cells.filter(isDay).map((day) => this.#dottedDay(day, month))),
    ),
  );

  /** Includes the month, since a day at the turn of the month is in the grids of both months. */
  protected readonly keyOf = ({ day, month }: CalendarSelectionItem) => `${month} ${day.key}`;
  protected readonly entry = computed(() => {
    const days = this.calendar()
      .yearMonths.flat()
      .filter(isDay)
      .filter((day) => day.isCurrentMonth);
    const day = days.find(({ isToday }) => isToday) ?? days[0];
    return this.keyOf({ day, month: day.date.month() });
  });

  /** Opens a month. It shows the events already loaded for the year, without a new request. */
  jumpToMonth(month: number): void {
    this.#presses.swallowRest();
    const calendar = this.#host.parentElement;
    const isLoading = this.service.getLoaderStatus();
    this.setMonth(month);
    this.service.setMode('M');
    this.service.refreshCalendarData();
    // If the year is still loading, the month must show the progress bar, and not look empty.
    if (isLoading) this.service.activateLoader();
    // The clicked button disappears with this view, so the focus moves to a day.
    afterNextRender(() => calendar?.querySelector<HTMLElement>('.day[tabindex="0"]')?.focus(), {
      injector: this.#outlivingInjector,
    });
  }

  setMonth(month: number): void {
    const year = this.getCurrentYear();
    this.day = this.calendar().date.month(month);
    this.service.setCalendarDate(this.day);
    this.setMonthEvent.emit();
    if (this.getCurrentYear() !== year) this.yearChangeEvent.emit();
  }

  getCurrentYear(): number {
    return this.calendar().year;
  }

  isFreeday(day: CalendarDayCell): boolean {
    return this.isEventTypeVisible(FREE) && day.isCurrentMonth && day.isFreeDay;
  }

  isNowork(day: CalendarDayCell): boolean {
    return day.isCurrentMonth && day.isNoWork;
  }

  filterDayEvents(events: KelNgCalendarEvent[] = []): KelNgCalendarEvent[] {
    return this.filterEvents({ events });
  }

  getFirstEventCss(events: KelNgCalendarEvent[] = []): string {
    return this.filterDayEvents(events).at(0)?.getEventCss() ?? '';
  }

  getEventTooltip(day: CalendarDayCell, { id, description }: CalendarEventType): string {
    const events = day.eventType?.[id] ?? [];
    const hasMore = events.length > 1 && this.filterDayEvents(events).length > 0;
    return hasMore ? `${description} +${events.length - 1}` : description;
  }

  trackByDate(position: number, day?: CalendarDayCell): string | number {
    return day?.key ?? position;
  }

  protected showEventsOf(pointerEvent: Event | undefined, day: CalendarDayCell): void {
    if (day.numEvents) this.showEventList(pointerEvent, day);
  }

  /** The Tab key only reaches the name of the month that contains the active day. */
  protected tabIndexIn(month: number, active: unknown): number {
    return String(active).startsWith(`${month} `) ? 0 : -1;
  }

  #strip(cells: (CalendarDayCell | FillerCell)[], month: number) {
    const days = Array.from({ length: YEAR_COLUMNS }, (_, column) => {
      const cell = cells.at(column);
      return isDay(cell) && cell.isCurrentMonth ? cell : undefined;
    });
    const shown = days.map((day) => (day ? eventsort(this.filterEvents(day), 'yearSort') : []));
    const firsts = shown.map((events) => events.find(({ type }) => type !== FREE));
    // An event of several days continues behind the tiles of other events, so its icon shows once.
    const joins = (event: KelNgCalendarEvent, column: number, step: 1 | -1): boolean => {
      const next = shown[column + step]?.find((other) => isSameBand(event, other));
      return !!next && (next === firsts[column + step] || joins(next, column + step, step));
    };
    return days.map((day, column) => {
      if (!day) return undefined;
      const isFreeday = this.isFreeday(day);
      const holiday = isFreeday ? day.eventType?.[FREE]?.[0]?.description : undefined;
      const first = firsts[column];
      const tile =
        first && this.#tile(day, first, [joins(first, column, -1), joins(first, column, 1)]);
      const tip = listed(holiday, ...(tile?.bands ?? []).map((band) => band.tip));
      return {
        ...this.#cell(day, month, tip),
        isNowork: this.isNowork(day),
        isFreeday,
        holiday,
        tile,
      };
    });
  }

  #tile(day: CalendarDayCell, event: KelNgCalendarEvent, [joinsBefore, joinsAfter]: boolean[]) {
    const { visibleTypes } = this.calendar();
    const bands = visibleTypes.map((type) => {
      const css = this.getFirstEventCss(day.eventType?.[type.id]);
      return { css, tip: css ? this.getEventTooltip(day, type) : undefined };
    });
    // Puts the icon into the half of the tile that the event's own line leaves free.
    const isHigh = bands.findIndex(({ css }) => css) < bands.length / 2;
    const marks = [joinsBefore && 'joins-before', joinsAfter && 'joins-after', isHigh && 'high'];
    return { bands, css: [event.getEventCss(), ...marks.filter(Boolean)].join(' ') };
  }

  #dottedDay(day: CalendarDayCell, month: number) {
    const shown = eventsort(this.filterEvents(day), 'yearSort');
    const types = this.service
      .getEventsTypes()
      .filter(({ id }) => shown.some(({ type }) => type === id));
    return {
      ...this.#cell(day, month, listed(...types.map(({ description }) => description))),
      dots: day.events.length < 4 ? shown : shown.slice(0, 2),
      hasMore: shown.length > 3,
    };
  }

  #cell(day: CalendarDayCell, month: number, tip: string) {
    const name = this.dayName(day);
    return {
      day,
      item: { day, month },
      tip: tip || undefined,
      name: listed(name, tip),
      listName: `${this.texts().eventsOf}: ${name}`,
      step: day.numEvents ? 'calendar-event-more' : 'calendar-event-nomore',
    };
  }
}
