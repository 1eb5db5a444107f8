import { inject, Injectable, signal } from '@angular/core';
import type { Dayjs } from 'dayjs';
import { ConfigService } from '@core/config/config-service';
import {
  KelNgCalendarEvent,
  type CalendarEventInput,
  type CalendarEventType,
} from './calendar-event';
import { dayKey, dayOf, dayOfKey, minuteOfDay, type DayRange } from './days';
import { desktopBox, phoneBox, weekBox } from './week-box';

/** Longer events (some end in the year 9999) are copied to a day when the day is first needed. */
const MOST_DAYS_AT_ONCE = 62;

/** The events of each day, and the types of event with their visibility. */
@Injectable()
export class KelNgCalendarEventService {
  readonly #config = inject(ConfigService);
  readonly #keysOfDay = new Map<KelNgCalendarEvent[], Set<string>>();
  #longRecords: { input: CalendarEventInput; range: DayRange }[] = [];

  /** By "YYYYMMDD". */
  readonly events = { days: new Map<string, KelNgCalendarEvent[]>() };
  readonly eventsTypes = signal<CalendarEventType[]>([]);
  readonly eventsTypesVisible = signal<Record<string, boolean>>({});
  /** Whether events of unregistered types are visible. */
  readonly noTypes = signal(false);

  initializeEvent(input: CalendarEventInput): KelNgCalendarEvent {
    const event = new KelNgCalendarEvent(input);
    if (input.businessData) event.businessData = { ...input.businessData };
    if (event.businessData?.['isFullDay'] === true) event.isFullDay = true;
    return this.getWeekViewData(event);
  }

  getWeekViewData(event: KelNgCalendarEvent): KelNgCalendarEvent {
    const minutes = weekBox(event, minuteOfDay(event.startTime) ?? 0);
    if (!minutes) return event;
    const pixels = this.#config.isAppMobile() ? phoneBox(minutes) : desktopBox(minutes);
    event.duration = minutes.height;
    event.durationBeforeEvent = minutes.top;
    event.weekViewHeight = pixels.height;
    event.weekViewTop = pixels.top;
    return event;
  }

  /**
   * Stores the event on each of its days, except where an event with its key is stored already.
   * Ignores an event with invalid or reversed dates.
   */
  add(input: CalendarEventInput): void {
    const range = rangeOf(input);
    if (!range) return;
    const [first, last] = range;
    if (last - first < MOST_DAYS_AT_ONCE) {
      for (let day = first; day <= last; day++) this.#copyTo(day, input, range);
      return;
    }
    for (const key of this.events.days.keys()) this.#copyTo(dayOfKey(key), input, range);
    this.#longRecords.push({ input, range });
  }

  /** Adds a public holiday, in front of the other events of its day. */
  addFeriado(input: CalendarEventInput): void {
    const range = rangeOf(input);
    if (!range || range[0] !== range[1]) return;
    const list = this.eventsOn(range[0]);
    if (!this.#claim(list, input.key)) return;
    const marks = { isFirstDay: true, isLastDay: true, isFullDay: true, thisDay: dayKey(range[0]) };
    list.unshift(Object.assign(this.initializeEvent(input), marks));
  }

  /** Removes the event from its first day only. Pass that day's copy of the event. */
  remove(event: KelNgCalendarEvent): void {
    const list = this.getDay(event.date);
    if (!list.includes(event)) return;
    list.splice(list.indexOf(event), 1);
    this.#keysOfDay.get(list)?.delete(event.key);
  }

  /** Returns the stored list itself, and not a copy. */
  getDay(day: Dayjs): KelNgCalendarEvent[] {
    return this.eventsOn(dayOf(day));
  }

  eventsOn(day: number): KelNgCalendarEvent[] {
    const key = dayKey(day);
    const known = this.events.days.get(key);
    if (known) return known;
    const list: KelNgCalendarEvent[] = [];
    this.events.days.set(key, list);
    this.#keysOfDay.set(list, new Set());
    for (const { input, range } of this.#longRecords) this.#copyTo(day, input, range);
    return list;
  }

  clearEvents(): void {
    this.events.days.clear();
    this.#keysOfDay.clear();
    this.#longRecords = [];
  }

  removeAllEventsData(): void {
    this.clearEvents();
  }

  resetAllEvents(): void {
    this.clearEvents();
    this.eventsTypes.set([]);
    this.eventsTypesVisible.set({});
  }

  addEventType(type: CalendarEventType): void {
    this.eventsTypes.update((types) => [...types, type]);
    this.changeVisibleEvents(type.id, type.checked);
  }

  addEventTypeAttrs(
    id: string,
    name: string,
    description: string,
    css: string,
    checked = true,
  ): void {
    this.addEventType({ id, name, description, class: css, checked });
  }

  removeEventType(type: CalendarEventType): void {
    this.eventsTypes.update((types) => types.filter((other) => other !== type));
  }

  getEventsTypes(): CalendarEventType[] {
    return this.eventsTypes();
  }

  changeVisibleEvents(id: string, visible: boolean): void {
    this.eventsTypesVisible.update((types) => ({ ...types, [id]: visible }));
  }

  getEventsTypesVisible(): Record<string, boolean> {
    return this.eventsTypesVisible();
  }

  isEventTypeVisible(id: string): boolean {
    return this.eventsTypesVisible()[id] ?? this.noTypes();
  }

  setNoTypes(shown: boolean): void {
    this.noTypes.set(shown);
  }

  #copyTo(day: number, input: CalendarEventInput, [first, last]: DayRange): void {
    if (day < first || day > last) return;
    const list = this.eventsOn(day);
    if (!this.#claim(list, input.key)) return;

    const event = this.initializeEvent(input);
    event.thisDay = dayKey(day);
    if (first < last) {
      event.isMultipleDays = true;
      event.isFirstDay = day === first;
      event.isLastDay = day === last;
      event.isMiddleDay = first < day && day < last;
      event.nDays = last - first + 1;
      event.dayIndex = day - first;
      event.remainingDays = last - day + 1;
      this.getWeekViewData(event);
    }
    list.push(event);
  }

  /** Registers the key for the day. False if the day already has an event with that key. */
  #claim(list: KelNgCalendarEvent[], key = ''): boolean {
    const keys = this.#keysOfDay.get(list);
    if (keys?.has(key)) return false;
    keys?.add(key);
    return true;
  }

  // Public API: organisations' own screens use these.

  update(event: KelNgCalendarEvent, input: CalendarEventInput): void {
    this.remove(event);
    this.add(input);
  }
}

function rangeOf({ date, endDate }: CalendarEventInput): DayRange | undefined {
  if (!date || !endDate) return undefined;
  const [first, last] = [dayOf(date), dayOf(endDate)];
  return first <= last ? [first, last] : undefined;
}
