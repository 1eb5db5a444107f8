import {
  computed,
  Directive,
  effect,
  inject,
  input,
  linkedSignal,
  model,
  signal,
  viewChild,
  type EventEmitter,
  type OnInit,
  type TemplateRef,
} from '@angular/core';
import type { ComponentType } from '@angular/cdk/portal';
import { ConfigService } from '@core/config/config-service';
import type { Dialogs } from '@core/inject-dialog';
import { ScreenSize } from '@framework/frame/screen/screen-size';
import { KelNgCalendarService } from '../calendar-service';
import { EventDetail } from '../dialogs/event-detail';
import { EventList } from '../dialogs/event-list';
import { injectCalendarTexts, listed } from '../events/calendar-texts';
import { isOverBeforeItsDay } from '../events/shown-events';
import { callMethod, type CalendarDialogData } from '../host-callbacks';
import { DragSelectContainer } from '../select/drag-select';
import type { KelNgCalendarEvent } from '../state/calendar-event';
import type { CalendarSelection, CalendarSelectionItem } from '../state/calendar-selection';
import type { CalendarDayCell } from '../state/day-cells';

/** The base of the month, week and year views: calendar state, selection, and the two dialogs. */
@Directive()
export abstract class CalendarViewBase implements OnInit {
  readonly selectedDays = model<CalendarSelectionItem[]>([]);
  readonly context = input<object>();
  readonly eventClick = input<string>();
  readonly addClick = input<string>();
  readonly eventActionsClick = input<string>();
  readonly extraDetail = input<string>();
  readonly detailTemplate = input<TemplateRef<unknown>>();
  readonly dialog = input.required<Dialogs>();
  readonly dialogClose = input.required<EventEmitter<unknown>>();

  protected readonly service = inject(KelNgCalendarService);
  protected readonly config = inject(ConfigService);
  protected readonly screen = inject(ScreenSize);
  protected readonly texts = injectCalendarTexts();

  readonly dtsSelectContainer =
    viewChild<DragSelectContainer<CalendarSelectionItem>>(DragSelectContainer);
  readonly calendar = computed(() => this.service.getCalendar(), { equal: () => false });
  readonly options = this.service.calendarOptions;
  readonly months = this.service.monthNames;
  readonly isMobile = this.config.isAppMobile();
  /** Whether the dialog of an event or a day is open. */
  readonly clickDetail = signal(false);
  readonly selecting = signal(false);
  previousDay?: CalendarDayCell;

  readonly weekDays = computed(() => {
    const size = this.screen.alias();
    if (size === 'xs') return this.service.getWeekDaysLetter();
    if (size === 'sm' || size === 'md') return this.service.getWeekDaysList();
    // Column headings leave out the "-feira" of Portuguese weekdays.
    return this.service.getWeekDaysFull().map((name) => name.replace('-feira', ''));
  });

  /**
   * The day whose events the phone shows in portrait. After a reload, the same date stays chosen.
   * In another week, it's today or else the first day.
   */
  readonly currentDay = linkedSignal<CalendarDayCell[], CalendarDayCell | undefined>({
    source: () => this.offeredDays(),
    computation: (days, previous) => {
      this.previousDay = previous?.value;
      const same = days.find(({ key }) => key === previous?.value?.key);
      return same ?? days.find(({ isToday }) => isToday) ?? days[0];
    },
  });

  protected readonly canDrag = !!this.config.getConfigValue('calendarDrag');
  protected readonly canSelect = !!this.config.getConfigValue('calendarClick');

  constructor() {
    effect((onCleanup) => {
      const container = this.dtsSelectContainer();
      if (!container) return;
      this.service.setDtsSelectContainer(container);
      onCleanup(() => {
        if (this.service.dtsSelectContainer === container) this.service.setDtsSelectContainer();
      });
    });
  }

  ngOnInit(): void {
    this.childInit();
  }

  childInit(): void {}

  showEventDetail(pointerEvent: Event | undefined, event: KelNgCalendarEvent): void {
    pointerEvent?.stopPropagation();
    if (this.fnEventClick(event) === false) this.#open(EventDetail, { event });
  }

  showEventList(pointerEvent: Event | undefined, day: CalendarDayCell): void {
    pointerEvent?.stopPropagation();
    this.#open(EventList, { day: { ...day, events: this.filterEvents(day) } });
  }

  fnEventClick(event: KelNgCalendarEvent): unknown {
    return callMethod(this.context(), this.eventClick(), event);
  }

  filterEvents({ events }: Pick<CalendarDayCell, 'events'>): KelNgCalendarEvent[] {
    return events.filter(
      (event) => this.isEventTypeVisible(event.type) && !isOverBeforeItsDay(event),
    );
  }

  isEventTypeVisible(type: string): boolean {
    return this.service.isEventTypeVisible(type);
  }

  /** Whether the phone's week views hide this day. They hide weekends in Portuguese only. */
  isWeekendDay({ date }: CalendarDayCell): boolean {
    return !this.options().weekEnd && this.texts().language === 'pt' && date.day() % 6 === 0;
  }

  onSelectedDaysClick(): void {
    const items = this.selectedDays();
    if (items.length && !this.clickDetail()) this.add(this.service.getDtsSelectedItems(items));
    this.selecting.set(false);
  }

  add(selection: CalendarSelection): void {
    callMethod(this.context(), this.addClick(), selection);
  }

  /** The days from which `currentDay` is chosen. */
  protected offeredDays(): CalendarDayCell[] {
    return this.calendar().days;
  }

  /** A day's name for screen readers. Avoids date formatting, which is slow for a whole year. */
  protected dayName(day: CalendarDayCell): string {
    const { of, today, freeDay, restDay, language } = this.texts();
    const month = this.service.getMonthName(day.date.month());
    const date = [
      day.number,
      language === 'pt' ? month.toLowerCase() : month,
      day.date.year(),
    ].join(of);
    return listed(
      day.nameFull,
      date,
      day.isToday && today,
      day.isFreeDay ? freeDay : day.isNoWork && restDay,
    );
  }

  #open(component: ComponentType<unknown>, subject: object): void {
    // Otherwise a double click would open the dialog twice.
    if (this.clickDetail()) return;
    this.clickDetail.set(true);
    const callbacks: CalendarDialogData = {
      context: this.context(),
      eventClick: this.eventClick(),
      extraDetail: this.extraDetail(),
      eventActionsClick: this.eventActionsClick(),
      detailTemplate: this.detailTemplate(),
    };
    this.dialog()
      .open(component, { data: { ...subject, ...callbacks } })
      .afterClosed()
      .subscribe((result) => {
        this.clickDetail.set(false);
        this.dtsSelectContainer()?.recoverFocus();
        this.dialogClose().emit(result);
      });
  }

  // Public API: organisations' own screens use these.

  getCurrentDay(): CalendarDayCell | undefined {
    return this.currentDay();
  }
}
