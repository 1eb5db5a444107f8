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
import { callMethod, type CalendarDialogData } from '../host-callbacks';
import type { KelNgCalendarEvent } from '../state/calendar-event';
import { DEFAULT_OPTIONS } from '../state/calendar-options';

export interface EventDetailData extends CalendarDialogData {
  event: ShownEvent;
}

/** A template whose context has `event`, and the dialog's reference as `dialog`, to close it. */
interface TemplateDetail {
  template: TemplateRef<unknown>;
  event: unknown;
}

/** A template, or rows of cells. A cell's first value is its label, and the second its text. */
export type CalendarExtraDetail = object[][] | TemplateDetail;

export interface CalendarEventAction<E = KelNgCalendarEvent> {
  id: string;
  label: string;
  /** For the screen's own use: the calendar ignores it. */
  action: string;
  exe(event: E, action: CalendarEventAction<E>): unknown;
  /** Whether the action waits for the server. Must read a signal, to update the progress bar. */
  isBusy?(): boolean;
}

/** Shows the details of one event. The screen that opens it can add details and actions. */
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
  /** Optional, so that areas without a calendar can also use this dialog. */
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
  /** How many promises of the screen, for details and actions, are still pending. */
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
    callMethod(this.data.context, this.data.eventClick, event);
  }

  /** Runs an action. The dialog stays open unless the action closes it. */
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
    const answer = callMethod(this.data.context, method, this.event) as T | PromiseLike<T> | false;
    if (!answer) return;
    if (typeof (answer as PromiseLike<T>).then !== 'function') return take(answer as T);
    this.awaited.update((count) => count + 1);
    void Promise.resolve(answer as PromiseLike<T>)
      // If the screen's own call fails, the screen has to show the error.
      .then(take, () => undefined)
      .finally(() => this.awaited.update((count) => count - 1));
  }
}
