import type { Routes } from '@angular/router';
import { KelNgCalendarModule } from '@framework/calendar/calendar-module';
import { SampleCalendar } from './sample-calendar';

export default [
  { path: '', providers: [KelNgCalendarModule.forRoot()], component: SampleCalendar },
] satisfies Routes;
