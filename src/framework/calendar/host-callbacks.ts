import type { TemplateRef } from '@angular/core';

/** A host, and the names of those of its methods that the views and dialogs call. */
export interface CalendarContextCallbacks {
  context?: object;
  /** (event): exactly false lets the detail open. */
  eventClick?: string;
  /** (selection) */
  addClick?: string;
  /** (event): its `CalendarEventAction`s, or a promise of them. */
  eventActionsClick?: string;
  /** (event): its `CalendarExtraDetail`, or a promise of it. */
  extraDetail?: string;
}

/** What both dialogs get besides their event or day. */
export interface CalendarDialogData extends Omit<CalendarContextCallbacks, 'addClick'> {
  /** Replaces the detail's body; gets `event`. */
  detailTemplate?: TemplateRef<unknown>;
}

/** False when there is no such method. */
export function callHost(
  context: object | undefined,
  name: string | undefined,
  argument: unknown,
): unknown {
  const method = name ? (context as Record<string, unknown> | undefined)?.[name] : undefined;
  return typeof method === 'function' ? method.call(context, argument) : false;
}
