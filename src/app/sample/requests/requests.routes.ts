import type { Routes } from '@angular/router';
import { TimeRequestsModule } from '@app/timegest/requests/time-requests-module';
import { SampleRequests } from './sample-requests';

export default [
  { path: '', providers: [TimeRequestsModule], component: SampleRequests },
] satisfies Routes;
