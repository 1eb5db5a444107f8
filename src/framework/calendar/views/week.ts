import { Component, computed } from '@angular/core';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { TourStep } from '@core/tour/tour-step';
import { daysText, tipOf } from '../events/calendar-texts';
import { EventBox } from '../events/event-box';
import { eventfilter, eventsort } from '../events/event-pipes';
import { SharedTip } from '../events/shared-tip';
import { bandsOf } from '../events/shown-events';
import { DragSelectContainer, DragSelectItem } from '../select/drag-select';
import type { KelNgCalendarEvent } from '../state/calendar-event';
import type { CalendarSelectionItem } from '../state/calendar-selection';
import type { CalendarDayCell } from '../state/day-cells';
import { dayKey, dayOf } from '../state/days';
import { desktopBox, desktopPixels } from '../state/week-box';
import { CalendarWeekBase, injectClock } from './week-base';

/** Below this height in pixels, an event's box shows its hours beside the text, not under it. */
const TWO_LINES = 40;

/** The week view of a wide screen, with 40 px per hour, also in the app on a tablet. */
@Component({
  selector: 'calendar-week',
  imports: [DragSelectContainer, DragSelectItem, EventBox, KelNgUiPreloader, SharedTip, TourStep],
  templateUrl: './week.html',
  styleUrl: './week.scss',
})
export class CalendarWeek extends CalendarWeekBase {
  readonly currentHour = injectClock();
  readonly currentHourTop = computed(() => desktopPixels(this.minutesDown(this.currentHour())));

  protected readonly today = computed(() => dayKey(dayOf(this.currentHour())));
  protected readonly title = computed(() =>
    daysText({ date: this.calendar().startDate, endDate: this.calendar().endDate }, this.texts()),
  );
  protected readonly keyOf = ({ day, hour }: CalendarSelectionItem) => `${day.key} ${hour}`;
  protected readonly entry = computed(() => {
    const day = this.week().find(({ isToday }) => isToday) ?? this.week()[0];
    return this.keyOf({ day, hour: this.hours[0] });
  });

  protected readonly columns = computed(() => {
    const allDay = this.week().map((day) =>
      eventsort(eventfilter(this.filterEvents(day), this.fullDayEvent), 'weekFulldaySort'),
    );
    const bands = bandsOf(allDay);
    return this.week().map((day, column) => ({
      day,
      name: this.dayName(day),
      items: this.hours.map((hour) => ({ day, hour })),
      allDay: bands[column].map(({ event, line, joinsBefore, joinsAfter, days }) => ({
        event,
        line,
        days: joinsBefore ? 1 : days,
        marks: {
          fullday: true,
          start: this.fromPrevious(event, line, day),
          end: this.toNext(event, line, day),
          'joins-before': joinsBefore,
          'joins-after': joinsAfter,
        },
      })),
      timed: this.timedEvents(day).map((event) => this.#box(event)),
    }));
  });

  /** From an hour's cell, the Tab key only reaches the events of the same day. */
  protected tabIndexIn(day: CalendarDayCell, active: unknown): number {
    return String(active).startsWith(day.key) ? 0 : -1;
  }

  protected moveTo(day: CalendarDayCell): void {
    const active = this.dtsSelectContainer()?.active;
    active?.update((key) => this.keyOf({ day, hour: String(key).split(' ')[1] }));
  }

  #box(event: KelNgCalendarEvent) {
    const { top, height } = desktopBox({
      top: event.durationBeforeEvent ?? 0,
      height: event.duration ?? 0,
    });
    const [width, left] = [event.weekWidth, event.getLeft()];
    return {
      event,
      name: this.eventName(event),
      tip: tipOf(event),
      isLow: height < TWO_LINES,
      isNarrow: width !== '100%',
      style: event.getEventStyle({
        top: `${top}px`,
        height: `${height}px`,
        width,
        left,
        '--left': left,
      }),
    };
  }
}
