import { Component, computed } from '@angular/core';
import { MatDivider } from '@angular/material/divider';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { TourStep } from '@core/tour/tour-step';
import { CalendarWeekBase } from './week-base';

/** The week view of a phone in portrait: a list of days, and the timed events of the chosen one. */
@Component({
  selector: 'calendar-week-portrait',
  imports: [KelNgUiPreloader, MatDivider, TourStep],
  templateUrl: './week-portrait.html',
  styleUrl: './week-portrait.scss',
})
export class CalendarWeekPortrait extends CalendarWeekBase {
  protected readonly days = computed(() => this.offeredDays());
  protected readonly boxes = computed(() => {
    const day = this.currentDay();
    return (day ? this.timedEvents(day) : []).map((event) => ({
      event,
      style: event.getEventStyle({ height: `${this.getEventHeight(event.weekViewHeight ?? 0)}px` }),
    }));
  });

  getEventHeight(height: number): number {
    return (height / 30) * 80;
  }
}
