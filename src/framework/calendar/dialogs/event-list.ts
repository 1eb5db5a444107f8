import { Component, computed, inject } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import {
  MAT_DIALOG_DATA,
  MatDialogContent,
  MatDialogRef,
  MatDialogTitle,
} from '@angular/material/dialog';
import { MatIcon } from '@angular/material/icon';
import { injectDialog } from '@core/inject-dialog';
import { TourStep } from '@core/tour/tour-step';
import { injectCalendarTexts, type ShownEvent } from '../events/calendar-texts';
import { EventBox } from '../events/event-box';
import { EventStyles } from '../events/event-styles';
import { SharedTip } from '../events/shared-tip';
import { callMethod, type CalendarDialogData } from '../host-callbacks';
import type { CalendarDayCell } from '../state/day-cells';
import { EventDetail, type EventDetailData } from './event-detail';

export interface EventListData extends CalendarDialogData {
  day: Pick<CalendarDayCell, 'nameFull' | 'number' | 'date'> & { events: ShownEvent[] };
}

@Component({
  selector: 'event-list',
  imports: [
    EventBox,
    EventStyles,
    MatDialogContent,
    MatDialogTitle,
    MatIcon,
    MatIconButton,
    SharedTip,
    TourStep,
  ],
  templateUrl: './event-list.html',
  styleUrls: ['./event-dialog.scss', './event-list.scss'],
})
export class EventList {
  readonly dialogRef = inject(MatDialogRef);
  readonly data = inject<EventListData>(MAT_DIALOG_DATA);
  readonly #dialog = injectDialog();

  protected readonly texts = injectCalendarTexts();
  protected readonly day = this.data.day;
  protected readonly month = computed(() =>
    this.day.date.locale(this.texts().language).format('MMMM'),
  );

  /**
   * Opens an event's detail, unless the screen's `eventClick` handles the click. If the detail
   * closes with a result, the list is outdated and closes too.
   */
  eventDetail(pointerEvent: Event | undefined, event: ShownEvent): void {
    pointerEvent?.stopPropagation();
    if (this.fnEventClick(event) !== false) return;
    const { day, ...callbacks } = this.data;
    const data: EventDetailData = { ...callbacks, event };
    this.#dialog
      .open(EventDetail, { data })
      .afterClosed()
      .subscribe((result) => result && this.dialogRef.close(result));
  }

  fnEventClick(event: ShownEvent): unknown {
    return callMethod(this.data.context, this.data.eventClick, event);
  }
}
