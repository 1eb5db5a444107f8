import { KelNgCalendarModule } from '@framework/calendar/calendar-module';
import type { FeatureModuleDescriptor } from '@shell/environment';
import { TimeRequestsModule } from './requests/time-requests-module';
import { AttendanceService } from './attendance/attendance-service';
import { ClockingScreen } from './clocking/clocking-screen';
import { TimegestEventsService } from './events/events-service';
import { Timegest } from './timegest';

/**
 * The area for working time: calendar, requests, clocking and attendance. Its screens share one
 * instance of each service.
 */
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
        // Loaded with the area: people open this at the door, and must not wait for more files.
        { path: 'MarcacaoPonto', component: ClockingScreen },

        {
          path: 'Calendario',
          loadComponent: () => import('./calendar/calendario').then((m) => m.Calendario),
        },
      ],
    },
  ],
};
