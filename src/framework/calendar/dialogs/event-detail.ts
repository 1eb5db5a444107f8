import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, signal, type TemplateRef } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import {
  MAT_DIALOG_DATA,
  MatDialogContent,
  MatDialogRef,
  MatDialogTitle,
} from '@angular/material/dialog';
import { MatDivider } from '@angular/material/divider';
import { MatIcon } from '@angular/material/icon';
import { MatMenu, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { MatProgressBar } from '@angular/material/progress-bar';
import { MatTooltip } from '@angular/material/tooltip';
import { TourStep } from '@core/tour/tour-step';
import { KelNgCalendarService } from '../calendar-service';
import {
  daysText,
  hoursText,
  injectCalendarTexts,
  type ShownEvent,
} from '../events/calendar-texts';
import { EventStyles } from '../events/event-styles';
import { callHost, type CalendarDialogData } from '../host-callbacks';
import type { KelNgCalendarEvent } from '../state/calendar-event';
import { DEFAULT_OPTIONS } from '../state/calendar-options';

export interface EventDetailData extends CalendarDialogData {
  event: ShownEvent;
}

/** Gets `event`, and as `dialog` the detail's reference, by which it may close it. */
interface TemplateDetail {
  template: TemplateRef<unknown>;
  event: unknown;
}

/** Rows of cells, each with its label as first value and its text as second; or a template. */
export type CalendarExtraDetail = object[][] | TemplateDetail;

export interface CalendarEventAction<E = KelNgCalendarEvent> {
  id: string;
  label: string;
  /** The host's own. */
  action: string;
  exe(event: E, action: CalendarEventAction<E>): unknown;
  /** While the server's answer to it is awaited. It must read a signal. */
  isBusy?(): boolean;
}

/** One event. All beyond its own fields comes from the host. */
@Component({
  selector: 'event-detail',
  imports: [
    EventStyles,
    MatDialogContent,
    MatDialogTitle,
    MatDivider,
    MatIcon,
    MatIconButton,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
    MatProgressBar,
    MatTooltip,
    NgTemplateOutlet,
    TourStep,
  ],
  templateUrl: './event-detail.html',
  styleUrls: ['./event-dialog.scss', './event-detail.scss'],
  host: { '(click)': 'fnEventClick(event)' },
})
export class EventDetail {
  readonly dialogRef = inject(MatDialogRef);
  readonly data = inject<EventDetailData>(MAT_DIALOG_DATA);
  /** A screen that only borrows the dialog has no calendar. */
  readonly #options =
    inject(KelNgCalendarService, { optional: true })?.getCalendarOptions() ?? DEFAULT_OPTIONS.pt;

  readonly extraData = signal<CalendarExtraDetail | undefined>(undefined);
  readonly eventActionsClick = signal<CalendarEventAction<ShownEvent>[]>([]);
  readonly showActions = computed(() => this.eventActionsClick().length > 0);

  protected readonly texts = injectCalendarTexts();
  protected readonly event = this.data.event;
  protected readonly title = [
    this.event.description,
    ...(this.event.type && this.#options.eventDetailShowType ? [this.event.type] : []),
    ...(this.event.has_activity_queue === 'Y' ? [this.#options.eventDetailQueueLabel] : []),
  ].join(' - ');
  protected readonly days = computed(() => daysText(this.event, this.texts()));
  protected readonly hours = hoursText(this.event);
  /** How many of the host's answers are still on their way. */
  protected readonly awaited = signal(0);
  protected readonly isBusy = computed(
    () => this.awaited() > 0 || this.eventActionsClick().some((action) => action.isBusy?.()),
  );
  protected readonly rows = computed(() =>
    this.isExtraDataArray() ? (this.extraData() as object[][]) : [],
  );
  protected readonly extra = computed(() => {
    const extra = this.extraData() as Partial<TemplateDetail> | undefined;
    const context = { event: extra?.event, dialog: this.dialogRef };
    return extra?.template && { template: extra.template, context };
  });

  constructor() {
    this.#ask<CalendarExtraDetail>(this.data.extraDetail, (extra) => this.extraData.set(extra));
    this.#ask<CalendarEventAction<ShownEvent>[]>(this.data.eventActionsClick, (actions) => {
      if (Array.isArray(actions) && actions[0]?.label) this.eventActionsClick.set(actions);
    });
  }

  fnEventClick(event: ShownEvent): void {
    callHost(this.data.context, this.data.eventClick, event);
  }

  /** The dialog stays open: closing it is the action's concern. */
  fnEventActionsClick(event: ShownEvent, index: number): void {
    const action = this.eventActionsClick().at(index);
    action?.exe(event, action);
  }

  getValue(cell: object, position: number): unknown {
    return Object.values(cell)[position];
  }

  isExtraDataArray(): boolean {
    return Array.isArray(this.extraData());
  }

  #ask<T>(method: string | undefined, take: (answer: T) => void): void {
    const answer = callHost(this.data.context, method, this.event) as T | PromiseLike<T> | false;
    if (!answer) return;
    if (typeof (answer as PromiseLike<T>).then !== 'function') return take(answer as T);
    this.awaited.update((count) => count + 1);
    void Promise.resolve(answer as PromiseLike<T>)
      // Telling of a failed call is the host's job.
      .then(take, () => undefined)
      .finally(() => this.awaited.update((count) => count - 1));
  }
}
