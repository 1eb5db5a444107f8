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
    providers: [provideAppInitializer(() => fetchOnFirstMove(portal))],
    routes: rootRoutes(areas),
    bootstrap: [AppRoot],
  };
}
