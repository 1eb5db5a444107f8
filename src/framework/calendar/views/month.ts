import { Component, computed } from '@angular/core';
import { TourStep } from '@core/tour/tour-step';
import { EventBox } from '../events/event-box';
import { eventsort } from '../events/event-pipes';
import { SharedTip } from '../events/shared-tip';
import { bandsOf, inWeeks } from '../events/shown-events';
import { DragSelectContainer, DragSelectItem } from '../select/drag-select';
import type { KelNgCalendarEvent } from '../state/calendar-event';
import type { CalendarSelectionItem } from '../state/calendar-selection';
import { FAKE, type CalendarDayCell } from '../state/day-cells';
import { CalendarViewBase } from './view-base';

@Component({
  selector: 'calendar-month',
  imports: [DragSelectContainer, DragSelectItem, EventBox, SharedTip, TourStep],
  templateUrl: './month.html',
  styleUrl: './month.scss',
  host: { '[style.--lines]': 'limit() + 1', '[style.--weeks]': 'weekCount()' },
})
export class CalendarMonth extends CalendarViewBase {
  protected readonly limit = computed(() => this.options().monthDayEventLimit ?? 0);
  protected readonly weeks = computed(() =>
    inWeeks(this.calendar().days).map((days) => this.#row(days)),
  );
  /** Known before the grid is built, so that the page can keep room for it. */
  protected readonly weekCount = computed(
    () => this.calendar().endDate.diff(this.calendar().startDate, 'week') + 1,
  );
  protected readonly title = computed(
    () => this.calendar().monthName + this.texts().of + this.calendar().year,
  );
  protected readonly entry = computed(() => {
    const days = this.calendar().days.filter(({ isCurrentMonth }) => isCurrentMonth);
    return (days.find(({ isToday }) => isToday) ?? days.at(0))?.key;
  });
  protected readonly keyOf = ({ day }: CalendarSelectionItem) => day.key;

  override isEventTypeVisible(type: string): boolean {
    return type === FAKE || super.isEventTypeVisible(type);
  }

  fromPrevious(event: KelNgCalendarEvent, _index: number, day: CalendarDayCell): boolean {
    return event.isMultipleDays && day.startMonth && !event.isFirstDay;
  }

  toNext(event: KelNgCalendarEvent, _index: number, day: CalendarDayCell): boolean {
    return event.isMultipleDays && day.endMonth && !event.isLastDay;
  }

  #row(days: CalendarDayCell[]) {
    const shown = days.map((day) => eventsort(this.filterEvents(day), 'monthSort'));
    const bands = bandsOf(shown.map((events) => events.slice(0, this.limit())));
    return days.map((day, column) => ({
      day,
      item: { day },
      name: this.dayName(day),
      boxes: bands[column].map(({ event, line, joinsBefore, joinsAfter, days }) => ({
        event,
        line,
        days: joinsBefore ? 1 : days,
        marks: {
          start: this.fromPrevious(event, line, day),
          end: this.toNext(event, line, day),
          middle: event.middleDayCss(),
          'joins-before': joinsBefore,
          'joins-after': joinsAfter,
        },
      })),
      firstLeftOut: shown[column].at(this.limit()),
      leftOut: shown[column].length - this.limit(),
    }));
  }
}
