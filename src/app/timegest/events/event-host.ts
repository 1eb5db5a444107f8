import type { Dayjs } from 'dayjs';
import type { CalendarEventAction } from '@framework/calendar/dialogs/event-detail';
import type { ViewConfig } from '@framework/view-config/view-config';
import type { TimeEvent } from './build-event';
import type { EventTemplates } from './event-templates';
import type { TimeReaders } from './time-readers';

/**
 * The event whose details are open. `thisDayDate`, the clicked day, is missing if there is no
 * calendar grid.
 */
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

/** The screen or service that shows the events. */
export interface EventHost {
  readers: TimeReaders;
  employee(): string;
  /** The employee's name. Only needed if `employee` may return someone who isn't selected. */
  nameOf?(employee: string): string | undefined;
  templates(): EventTemplates;
  viewConfig(): ViewConfig | undefined;
  pendingLabel(): string;
  /** The label of "swap holidays", the only action during a guided tour. */
  swapLabel(): string;
  /** Called when an action has succeeded: closes the event's dialogs, which are out of date now. */
  close(result: unknown): void;
}
