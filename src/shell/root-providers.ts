import { LIVE_ANNOUNCER_DEFAULT_OPTIONS } from '@angular/cdk/a11y';
import { provideBrowserGlobalErrorListeners, type ApplicationConfig } from '@angular/core';
import {
  provideRouter,
  withHashLocation,
  withNavigationErrorHandler,
  withRouterConfig,
  type Routes,
} from '@angular/router';
import { authRoutes } from '@core/auth/auth.routes';
import { KelNgAuthModule } from '@core/auth/auth-module';
import { KelNgAuthzModule } from '@core/authz/authz-module';
import { configRoutes } from '@core/config/config.routes';
import { KelNgConfigModule } from '@core/config/config-module';
import { KelNgHttpModule } from '@core/http/http-module';
import { KelNgUiErrorsModule } from '@framework/errors/errors-module';
import { KelNgUtilsModule } from '@framework/view-config/utils-module';
import type { Environment, Host } from './environment';
import { tellNavigationError } from './navigation-errors';
import { KelNgUiToolbarModule } from './layout/layout-module';

const GENERAL_VIEW_PATH = './app/viewconfigs/pt/geral.viewconfig.json';

/** Everything that is set up once, before the first screen. App initializers run in this order. */
export function appConfig(environment: Environment, host: Host = {}): ApplicationConfig {
  const { routes, providers = [] } = environment.appModule;
  // Our only view that is needed before the portal opens. The portal registers the others.
  const generalView = { viewName: environment.appName, path: GENERAL_VIEW_PATH };
  return {
    providers: [
      provideBrowserGlobalErrorListeners(),
      provideRouter(
        [...withHostRoutes(routes, host), ...configRoutes, ...authRoutes],
        withHashLocation(),
        withRouterConfig({
          onSameUrlNavigation: 'reload',
          resolveNavigationPromiseOnError: true,
          // By default, a cancelled "back" would overwrite the history entry that it was to open.
          canceledNavigationResolution: 'computed',
        }),
        withNavigationErrorHandler(tellNavigationError),
      ),
      KelNgConfigModule.forRoot({ file: '', env: environment }),
      KelNgHttpModule.forRoot(),
      KelNgAuthModule.forRoot(),
      KelNgAuthzModule.forRoot(),
      KelNgUtilsModule.forRoot([generalView, ...(host.views ?? [])]),
      KelNgUiToolbarModule.forRoot(),
      KelNgUiErrorsModule.forRoot(),
      // By default, the last text for screen readers would stay in the page, even for the next
      // user.
      { provide: LIVE_ANNOUNCER_DEFAULT_OPTIONS, useValue: { duration: 10_000 } },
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
