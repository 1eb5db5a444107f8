import { provideAppInitializer } from '@angular/core';
import { rootRoutes } from './app.routes';
import type { Areas, Environment } from './environment';
import { fetchScreensAhead, type Loader } from './fetch-ahead';
import { AppRoot } from './root/root';

/** The root descriptor of a build with these areas. `firstScreen` is fetched before it is opened. */
export function describeRoot(areas: Areas, firstScreen: Loader[]): Environment['appModule'] {
  return {
    declarations: [],
    imports: [],
    providers: [provideAppInitializer(() => fetchScreensAhead(firstScreen))],
    routes: rootRoutes(areas),
    bootstrap: [AppRoot],
  };
}
