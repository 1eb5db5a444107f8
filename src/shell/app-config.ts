import { provideBrowserGlobalErrorListeners, type ApplicationConfig } from '@angular/core';
import { provideRouter, withHashLocation } from '@angular/router';
import { KelNgConfigModule } from '../core/config/kel-ng-config-module';
import { KelNgHttpModule } from '../core/http/kel-ng-http-module';
import type { Environment, Host } from './environment';

/** Everything that is set up once, before the first screen. */
export function appConfig(environment: Environment, host: Host = {}): ApplicationConfig {
  return {
    providers: [
      provideBrowserGlobalErrorListeners(),
      provideRouter([{ path: 'fenwa', children: host.routes ?? [] }], withHashLocation()),
      KelNgConfigModule.forRoot({ file: '', env: environment }),
      KelNgHttpModule.forRoot(),
      host.providers ?? [],
    ],
  };
}
