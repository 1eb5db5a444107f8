import { provideBrowserGlobalErrorListeners, type ApplicationConfig } from '@angular/core';
import { provideRouter, withHashLocation, type Routes } from '@angular/router';
import { KelNgConfigModule } from '../core/config/kel-ng-config-module';
import { KelNgHttpModule } from '../core/http/kel-ng-http-module';
import { KelNgUiErrorsModule } from '../framework/views/errors/kel-ng-ui-errors-module';
import type { Environment, Host } from './environment';

/** Everything that is set up once, before the first screen. */
export function appConfig(environment: Environment, host: Host = {}): ApplicationConfig {
  return {
    providers: [
      provideBrowserGlobalErrorListeners(),
      provideRouter(withHostRoutes(environment.appModule.routes, host), withHashLocation()),
      KelNgConfigModule.forRoot({ file: '', env: environment }),
      KelNgHttpModule.forRoot(),
      KelNgUiErrorsModule.forRoot(),
      environment.appModule.providers ?? [],
      host.providers ?? [],
    ],
  };
}

function withHostRoutes(routes: Routes, host: Host): Routes {
  return routes.map((route) =>
    route.path === 'fenwa'
      ? { ...route, children: [...(route.children ?? []), ...(host.routes ?? [])] }
      : route,
  );
}
