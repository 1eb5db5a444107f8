import { provideAppInitializer } from '@angular/core';
import { rootRoutes } from './app.routes';
import { LIKELY_FIRST_ROUTE, type Areas, type Environment, type Screens } from './environment';
import { fetchScreensAhead } from './fetch-ahead';
import { AppRoot } from './root/root';

/** The routes, providers and component of the root, for a build with these areas. */
export function describeRoot(areas: Areas, screens: Screens): Environment['appModule'] {
  return {
    declarations: [],
    imports: [],
    providers: [
      provideAppInitializer(() => fetchScreensAhead(areas, screens)),
      { provide: LIKELY_FIRST_ROUTE, useValue: Object.keys(screens)[0] },
    ],
    routes: rootRoutes(areas),
    bootstrap: [AppRoot],
  };
}
