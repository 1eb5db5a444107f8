import { provideAppInitializer } from '@angular/core';
import { rootRoutes } from './app.routes';
import type { Areas, Environment, Screens } from './environment';
import { fetchScreensAhead } from './fetch-ahead';
import { AppRoot } from './root/root';

/** The root descriptor of a build with these areas. */
export function describeRoot(areas: Areas, screens: Screens): Environment['appModule'] {
  return {
    declarations: [],
    imports: [],
    providers: [provideAppInitializer(() => fetchScreensAhead(areas, screens))],
    routes: rootRoutes(areas),
    bootstrap: [AppRoot],
  };
}
