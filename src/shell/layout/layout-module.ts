import type { EnvironmentProviders } from '@angular/core';
import { setUpOnce } from '@core/set-up-once';

/** Doesn't import any component, so that the layout's code isn't part of the first load. */
export class KelNgUiToolbarModule {
  static forRoot(): EnvironmentProviders {
    return setUpOnce('KelNgUiToolbarModule');
  }
}
