import type { TemplateRef } from '@angular/core';

/** An object, mostly the parent component, and the names of its methods that the calendar calls. */
export interface CalendarContextCallbacks {
  context?: object;
  /**
   * Called with the clicked event. If this is set, the detail opens only if it returns `false`. Each
   * click within the open detail calls it again.
   */
  eventClick?: string;
  /** Called with the `CalendarSelection` when the user has selected days or hours. */
  addClick?: string;
  /** Called with an event. Returns its `CalendarEventAction`s, or a promise of them. */
  eventActionsClick?: string;
  /** Called with an event. Returns its `CalendarExtraDetail`, or a promise of it. */
  extraDetail?: string;
}

/** The part of the data that the dialogs `event-detail` and `event-list` share. */
export interface CalendarDialogData extends Omit<CalendarContextCallbacks, 'addClick'> {
  /** Replaces the body of an event's detail. Its context has `event`. */
  detailTemplate?: TemplateRef<unknown>;
}

/** Calls the method and returns its result, or false if there is no such method. */
export function callMethod(
  context: object | undefined,
  name: string | undefined,
  argument: unknown,
): unknown {
  const method = name ? (context as Record<string, unknown> | undefined)?.[name] : undefined;
  return typeof method === 'function' ? method.call(context, argument) : false;
}
