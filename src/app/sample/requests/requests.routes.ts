import type { Routes } from '@angular/router';
import { TimegestEventsService } from '@app/timegest/events/events-service';
import { TimeRequestsModule } from '@app/timegest/requests/time-requests-module';
import { Timegest } from '@app/timegest/timegest';
import { CALENDAR_PROVIDERS } from '@framework/calendar/calendar-module';
import { SampleRequests } from './sample-requests';

export default [
  {
    path: '',
    providers: [TimeRequestsModule, TimegestEventsService, CALENDAR_PROVIDERS],
    component: Timegest,
    children: [{ path: '', component: SampleRequests }],
  },
] satisfies Routes;
