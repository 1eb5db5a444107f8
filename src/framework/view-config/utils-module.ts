import { setUpOnce } from '@core/set-up-once';
import type { ViewConfigRegistration } from './view-config';
import { provideViews } from './view-registry';

export class KelNgUtilsModule {
  /**
   * Registers the first views. `addViews` adds those that aren't needed at start-up. The services
   * of this folder need no registration.
   */
  static forRoot(appViewConfig: readonly ViewConfigRegistration[]) {
    return setUpOnce('KelNgUtilsModule', [provideViews(appViewConfig)]);
  }
}
