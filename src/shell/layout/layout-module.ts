import type { EnvironmentProviders } from '@angular/core';
import { setUpOnce } from '@core/set-up-once';

/** Names no component, so that the layout stays out of the first load. */
export class KelNgUiToolbarModule {
  static forRoot(): EnvironmentProviders {
    return setUpOnce('KelNgUiToolbarModule');
  }
}
