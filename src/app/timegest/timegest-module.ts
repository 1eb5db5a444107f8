import { KelNgCalendarModule } from '@framework/calendar/calendar-module';
import type { FeatureModuleDescriptor } from '@shell/environment';
import { TimeRequestsModule } from './requests/time-requests-module';
import { AttendanceService } from './attendance/attendance-service';
import { ClockingScreen } from './clocking/clocking-screen';
import { TimegestEventsService } from './events/events-service';
import { Timegest } from './timegest';

/** Time: calendar, requests, clocking and attendance. Its screens share one of each service. */
export const timegestModule: FeatureModuleDescriptor = {
  declarations: [],
  imports: [],
  providers: [
    TimegestEventsService,
    AttendanceService,
    TimeRequestsModule,
    KelNgCalendarModule.forRoot(),
  ],
  routes: [
    {
      path: '',
      component: Timegest,
      children: [
        {
          path: 'Horario',
          loadComponent: () => import('./schedules/schedule-screen').then((m) => m.ScheduleScreen),
        },
        {
          path: 'Assiduidade',
          loadComponent: () =>
            import('./attendance/attendance-screen').then((file) => file.AttendanceScreen),
        },
        {
          path: 'Ferias',
          loadComponent: () =>
            import('./team/holidays-consult').then((file) => file.HolidaysConsult),
        },
        {
          path: 'Marcacoes',
          loadComponent: () =>
            import('./markings/latest-markings').then((file) => file.LatestMarkings),
        },
        // It comes with the area: people open it at the door, and its own files would cost round trips.
        { path: 'MarcacaoPonto', component: ClockingScreen },

        {
          path: 'Calendario',
          loadComponent: () => import('./calendar/calendario').then((m) => m.Calendario),
        },
      ],
    },
  ],
};
