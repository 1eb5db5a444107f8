import { computed, DestroyRef, Directive, inject, signal, type Signal } from '@angular/core';
import dayjs, { type Dayjs } from 'dayjs';
import { injectEventName } from '../events/calendar-texts';
import { eventfilter, eventsort } from '../events/event-pipes';
import { KelNgCalendarEvent } from '../state/calendar-event';
import type { CalendarDayCell } from '../state/day-cells';
import { minuteOfDay } from '../state/days';
import { weekColumns } from '../state/layouts';
import { minutesFromTop } from '../state/week-box';
import { CalendarViewBase } from './view-base';

/** The current time, updated each minute until the calling component is destroyed. */
export function injectClock(): Signal<Dayjs> {
  const now = signal(dayjs());
  const timer = setInterval(() => now.set(dayjs()), 60_000);
  inject(DestroyRef).onDestroy(() => clearInterval(timer));
  return now;
}

@Directive()
export abstract class CalendarWeekBase extends CalendarViewBase {
  readonly hours = this.service.getHours();
  readonly fullDayEvent = new KelNgCalendarEvent();
  readonly notFullDayEvent = new KelNgCalendarEvent();

  protected readonly eventName = injectEventName();
  protected readonly week = computed(() => this.calendar().week);

  override childInit(): void {
    this.fullDayEvent.isFullDay = true;
    this.notFullDayEvent.isFullDay = false;
  }

  fromPrevious(event: KelNgCalendarEvent, _index: number, day: CalendarDayCell): boolean {
    return event.isMultipleDays && day.startWeek && !event.isFirstDay;
  }

  toNext(event: KelNgCalendarEvent, _index: number, day: CalendarDayCell): boolean {
    return event.isMultipleDays && day.endWeek && !event.isLastDay;
  }

  protected override offeredDays(): CalendarDayCell[] {
    return this.week().filter((day) => !this.isWeekendDay(day));
  }

  /** The visible events, except all-day ones. Placed again, so that hidden events leave no gaps. */
  protected timedEvents(day: CalendarDayCell): KelNgCalendarEvent[] {
    const timed = eventfilter(eventsort(this.filterEvents(day), 'weekSort'), this.notFullDayEvent);
    return weekColumns(timed, this.options().eventOverlapThreshold ?? 0);
  }

  protected minutesDown(time: Dayjs, from = this.service.getStartTime()): number {
    return minutesFromTop(minuteOfDay(time) ?? 0, minuteOfDay(from) ?? 0);
  }
}
