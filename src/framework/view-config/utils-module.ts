import { setUpOnce } from '@core/set-up-once';
import type { ViewConfigRegistration } from './view-config';
import { provideViews } from './view-registry';

export class KelNgUtilsModule {
  /** Hands the view framework the application's views. Its services provide themselves. */
  static forRoot(appViewConfig: readonly ViewConfigRegistration[]) {
    return setUpOnce('KelNgUtilsModule', [provideViews(appViewConfig)]);
  }
}
