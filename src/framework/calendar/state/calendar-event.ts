import type { Dayjs } from 'dayjs';
import { clockText, dayOfKey, localDate, minuteOfDay, timeAt } from './days';

export type StyleMap = Record<string, string | number>;

/** An event as a screen adds it. `date` and `endDate` are its first and last day. */
export interface CalendarEventInput {
  key?: string;
  date: Dayjs;
  endDate: Dayjs;
  /** "HH:mm" or a time; empty for an event without hours. */
  startHour?: string | Dayjs;
  endHour?: string | Dayjs;
  description?: string;
  shortDescription?: string;
  status?: string;
  type?: string;
  class?: string;
  style?: StyleMap;
  state?: string;
  /** The week view's first hour. The event is placed relative to it. By default, the calendar's. */
  startTime?: Dayjs;
  local?: string;
  /** "Y" while the server still processes the request. */
  has_activity_queue?: string;
  tooltip?: string;
  /** The screen's own data. `isFullDay: true` in it makes the event all-day, whatever its hours. */
  businessData?: object;
}

export interface CalendarEventType {
  id: string;
  name: string;
  description: string;
  class: string;
  checked: boolean;
}

/** One event on one day: a record of several days has a copy on each. */
export class KelNgCalendarEvent {
  key: string;
  date: Dayjs;
  month?: number;
  /** The weekday of `date`, 0 for Sunday. */
  day?: number;
  description: string;
  status: string;
  type: string;
  startTime?: Dayjs;
  endHourF: string;
  startHourF: string;
  class: string;
  style: StyleMap;
  state: string;
  shortDescription: string;
  endDate: Dayjs;
  local: string;
  // `eventfilter` compares the fields in this order, and stops at the first boolean, which is
  // `isFullDay`. So fields that it must not compare are declared below.
  isFullDay: boolean;
  has_activity_queue: string;
  tooltip: string;

  businessData?: Record<string, unknown>;
  readonly startMinute?: number;
  readonly endMinute?: number;

  weekSort = 1;
  weekFulldaySort = 1;
  monthSort = 1;
  yearSort = 1;
  countSameHourEvent = 1;
  weekOffset = 0;

  // The height and the top of the event's box in the week view: first in minutes, then in pixels.
  duration?: number;
  durationBeforeEvent?: number;
  weekViewHeight?: number;
  weekViewTop?: number;
  weekWidth = '100%';
  weekLeft = '0%';

  isMultipleDays = false;
  isFirstDay = false;
  isLastDay = false;
  isMiddleDay = false;
  nDays = 1;
  dayIndex = 1;
  remainingDays = 0;
  /** The day of this copy, "YYYYMMDD". */
  thisDay = '';

  /** Only a filter for `eventfilter` is created without `input`. */
  constructor(input = {} as CalendarEventInput) {
    this.key = input.key ?? '';
    this.date = input.date;
    this.month = input.date?.month();
    this.day = input.date?.day();
    this.description = input.description ?? '';
    this.status = input.status ?? '';
    this.type = input.type ?? '';
    this.startTime = input.startTime;
    this.startMinute = minuteOfDay(input.startHour);
    this.endMinute = minuteOfDay(input.endHour);
    this.endHourF = clockText(this.endMinute);
    this.startHourF = clockText(this.startMinute);
    this.class = input.class || 'default';
    this.style = input.style ?? {};
    this.state = input.state ?? '';
    this.shortDescription = input.shortDescription ?? '';
    this.endDate = input.endDate;
    this.local = input.local ?? '';
    this.isFullDay = this.endMinute === undefined;
    this.has_activity_queue = input.has_activity_queue ?? '';
    this.tooltip = input.tooltip ?? '';
  }

  // A getter, since a year has thousands of copies, and few of them ever need this date.
  get thisDayDate(): Dayjs {
    return localDate(dayOfKey(this.thisDay));
  }

  getEventCss(): string {
    return this.class;
  }

  getEventStyle(base?: StyleMap): StyleMap {
    return { ...base, ...this.style };
  }

  lastDayCss(): boolean {
    return this.isMultipleDays && this.isLastDay;
  }

  middleDayCss(): boolean {
    return this.isMultipleDays && this.isMiddleDay;
  }

  getLeft(): string {
    return this.weekLeft === '0%' ? `${5 * this.weekOffset}px` : this.weekLeft;
  }

  // Public API: organisations' own screens use these.

  get startHour(): Dayjs | undefined {
    return this.startMinute === undefined ? undefined : timeAt(this.startMinute);
  }

  get endHour(): Dayjs | undefined {
    return this.endMinute === undefined ? undefined : timeAt(this.endMinute);
  }

  firstDayCss(): boolean {
    return this.isMultipleDays && this.isFirstDay;
  }
}
