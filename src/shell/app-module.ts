import { DOCUMENT, inject, provideAppInitializer } from '@angular/core';
import { fetchOnFirstMove } from '@core/fetch-on-first-move';
import { portal, rootRoutes } from './app.routes';
import type { Areas, Environment } from './environment';
import { AppRoot } from './root/root';

/** The root descriptor of a build with these areas. */
export function describeRoot(areas: Areas): Environment['appModule'] {
  return {
    declarations: [],
    imports: [],
    providers: [provideAppInitializer(() => fetchScreensAhead(areas))],
    routes: rootRoutes(areas),
    bootstrap: [AppRoot],
  };
}

/** While the user signs in; the router would fetch each only after a reply from the server. */
function fetchScreensAhead({ colabModule }: Areas): void {
  const { fonts } = inject(DOCUMENT);
  fetchOnFirstMove(portal);
  fetchOnFirstMove(async () => fonts.load('24px "Material Icons"'));
  // The first screen, unless an organisation's menu says otherwise.
  fetchOnFirstMove(async () => (await colabModule?.())?.routes.at(0)?.loadComponent?.());
}
