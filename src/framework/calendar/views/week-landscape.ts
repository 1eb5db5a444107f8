import { Component, computed, DOCUMENT, inject } from '@angular/core';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { TourStep } from '@core/tour/tour-step';
import { timeAt } from '../state/days';
import { phonePixels } from '../state/week-box';
import { CalendarWeekBase, injectClock } from './week-base';

/** The line of 08:00 is half an hour below the top of the hour area, so that its label fits. */
const FIRST_LINE = timeAt(8 * 60);
const MINUTES_ABOVE = 30;

/** The week view of a phone in landscape. */
@Component({
  selector: 'calendar-week-landscape',
  imports: [KelNgUiPreloader, TourStep],
  templateUrl: './week-landscape.html',
  styleUrl: './week-landscape.scss',
  host: { '(window:load)': 'onLoad()' },
})
export class CalendarWeekLandscape extends CalendarWeekBase {
  readonly #window = inject(DOCUMENT).defaultView;
  readonly currentHour = injectClock();

  protected readonly columns = computed(() =>
    this.week().map((day) => ({
      day,
      hidden: this.isWeekendDay(day),
      boxes: this.timedEvents(day).map((event) => ({
        event,
        name: this.eventName(event),
        heading: [event.shortDescription, event.type].filter(Boolean).join(' - '),
        style: event.getEventStyle({
          top: `${event.weekViewTop ?? 0}px`,
          height: `${event.weekViewHeight ?? 0}px`,
          width: event.weekWidth,
          left: event.weekLeft,
        }),
      })),
    })),
  );

  getCurrentHourPos(): number {
    return phonePixels(MINUTES_ABOVE + this.minutesDown(this.currentHour(), FIRST_LINE));
  }

  onLoad(): void {
    const top = this.calendar().earliestEvent.weekViewTop;
    if (top) this.#window?.scrollTo({ top, behavior: 'smooth' });
  }
}
