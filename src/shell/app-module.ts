import { provideAppInitializer } from '@angular/core';
import { fetchOnFirstMove } from '../core/fetch-on-first-move';
import { portal, rootRoutes } from './app.routes';
import type { Areas, Environment } from './environment';
import { AppRoot } from './root/app-root';

/** The root descriptor of a build with these areas. */
export function describeRoot(areas: Areas): Environment['appModule'] {
  return {
    declarations: [],
    imports: [],
    providers: [provideAppInitializer(fetchScreensAhead)],
    routes: rootRoutes(areas),
    bootstrap: [AppRoot],
  };
}

/** The router would fetch each only after its guard has waited for the server. */
function fetchScreensAhead(): void {
  import('../core/auth/sign-in/kel-ng-auth-login').catch(() => {});
  fetchOnFirstMove(portal);
}
