import { inject, InjectionToken, provideAppInitializer } from '@angular/core';
import { setUpOnce } from '../set-up-once';
import { ConfigService } from './config-service';
import type { ConfigLoadOptions } from './config-values';

export const CONFIG_ITEMS = new InjectionToken<ConfigLoadOptions>('kel-ng-config-items');

export class KelNgConfigModule {
  /** The application waits for the configuration before its first screen. */
  static forRoot(options: ConfigLoadOptions) {
    return setUpOnce('KelNgConfigModule', [
      { provide: CONFIG_ITEMS, useValue: options },
      provideAppInitializer(() => inject(ConfigService).loadConfig(inject(CONFIG_ITEMS))),
    ]);
  }
}
