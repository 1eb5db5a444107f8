import type { Dayjs } from 'dayjs';
import type { CalendarEventAction } from '@framework/calendar/dialogs/event-detail';
import type { ViewConfig } from '@framework/view-config/view-config';
import type { TimeEvent } from './build-event';
import type { EventTemplates } from './event-templates';
import type { TimeReaders } from './time-readers';

/** An event of the calendar's grid, which knows the day that was pressed, or one without a grid. */
export type OpenedEvent = Pick<
  TimeEvent,
  | 'key'
  | 'type'
  | 'status'
  | 'date'
  | 'endDate'
  | 'startHourF'
  | 'endHourF'
  | 'businessData'
  | 'has_activity_queue'
> & { thisDayDate?: Dayjs };

export type EventAction = CalendarEventAction<OpenedEvent>;

/** Whoever shows the events. */
export interface EventHost {
  readers: TimeReaders;
  employee(): string;
  /** For a host whose employee may be another than the selected one. */
  nameOf?(employee: string): string | undefined;
  templates(): EventTemplates;
  viewConfig(): ViewConfig | undefined;
  pendingLabel(): string;
  /** The label of the one action that a guided tour shows. */
  swapLabel(): string;
  /** An action has ended well, and the event's dialogs are outdated. */
  close(result: unknown): void;
}
