import type { FeatureModuleDescriptor } from '@shell/environment';
import { Timegest } from './timegest';

/** Time: calendar, requests, clocking and attendance. Its screens share one of each service. */
export const timegestModule: FeatureModuleDescriptor = {
  declarations: [],
  imports: [],
  providers: [],
  routes: [
    {
      path: '',
      component: Timegest,
      children: [],
    },
  ],
};
