import { KelNgCalendarModule } from '@framework/calendar/calendar-module';
import type { FeatureModuleDescriptor } from '@shell/environment';
import { TimeRequestsModule } from './requests/time-requests-module';
import { Timegest } from './timegest';

/** Time: calendar, requests, clocking and attendance. Its screens share one of each service. */
export const timegestModule: FeatureModuleDescriptor = {
  declarations: [],
  imports: [],
  providers: [TimeRequestsModule, KelNgCalendarModule.forRoot()],
  routes: [
    {
      path: '',
      component: Timegest,
      children: [
        {
          path: 'Calendario',
          loadComponent: () => import('./calendar/calendario').then((m) => m.Calendario),
        },
      ],
    },
  ],
};
