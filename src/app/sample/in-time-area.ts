import type { Type } from '@angular/core';
import type { Routes } from '@angular/router';
import { TimegestEventsService } from '@app/timegest/events/events-service';
import { TimeRequestsModule } from '@app/timegest/requests/time-requests-module';
import { Timegest } from '@app/timegest/timegest';
import { CALENDAR_PROVIDERS } from '@framework/calendar/calendar-module';

/**
 * Routes for a page that opens dialogs of the time area. These need the area's root component and
 * its services.
 */
export function inTimeArea(page: Type<unknown>): Routes {
  return [
    {
      path: '',
      providers: [TimeRequestsModule, TimegestEventsService, CALENDAR_PROVIDERS],
      component: Timegest,
      children: [{ path: '', component: page }],
    },
  ];
}
