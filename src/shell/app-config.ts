import { provideBrowserGlobalErrorListeners, type ApplicationConfig } from '@angular/core';
import {
  provideRouter,
  withHashLocation,
  withNavigationErrorHandler,
  withRouterConfig,
  type Routes,
} from '@angular/router';
import { authRoutes } from '../core/auth/auth.routes';
import { KelNgAuthModule } from '../core/auth/kel-ng-auth-module';
import { KelNgAuthzModule } from '../core/authz/kel-ng-authz-module';
import { configRoutes } from '../core/config/config.routes';
import { KelNgConfigModule } from '../core/config/kel-ng-config-module';
import { KelNgHttpModule } from '../core/http/kel-ng-http-module';
import { KelNgUiErrorsModule } from '../framework/views/errors/kel-ng-ui-errors-module';
import { KelNgUtilsModule } from '../framework/views/kel-ng-utils-module';
import { appViewConfig } from './app-view-config';
import type { Environment, Host } from './environment';
import { tellNavigationError } from './navigation-errors';
import { KelNgUiToolbarModule } from './toolbar/kel-ng-ui-toolbar-module';

/** Everything that is set up once, before the first screen. The start hooks run in this order. */
export function appConfig(environment: Environment, host: Host = {}): ApplicationConfig {
  const { routes, providers = [] } = environment.appModule;
  return {
    providers: [
      provideBrowserGlobalErrorListeners(),
      provideRouter(
        [...withHostRoutes(routes, host), ...configRoutes, ...authRoutes],
        withHashLocation(),
        withRouterConfig({ onSameUrlNavigation: 'reload', resolveNavigationPromiseOnError: true }),
        withNavigationErrorHandler(tellNavigationError),
      ),
      KelNgConfigModule.forRoot({ file: '', env: environment }),
      KelNgHttpModule.forRoot(),
      KelNgAuthModule.forRoot(),
      KelNgAuthzModule.forRoot(),
      KelNgUtilsModule.forRoot([...appViewConfig, ...(host.views ?? [])]),
      KelNgUiToolbarModule.forRoot(),
      KelNgUiErrorsModule.forRoot(),
      providers,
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
