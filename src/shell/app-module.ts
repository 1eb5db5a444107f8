import { rootRoutes } from './app.routes';
import type { Areas, Environment } from './environment';
import { AppRoot } from './root/app-root';

/** The root descriptor of a build with these areas. */
export function describeRoot(areas: Areas): Environment['appModule'] {
  return {
    declarations: [],
    imports: [],
    providers: [],
    routes: rootRoutes(areas),
    bootstrap: [AppRoot],
  };
}
