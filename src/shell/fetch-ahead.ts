import { DOCUMENT, inject } from '@angular/core';
import {
  NavigationStart,
  Router,
  RoutesRecognized,
  type ActivatedRouteSnapshot,
} from '@angular/router';
import { filter, skip, Subject, take } from 'rxjs';
import { SessionStore } from '@core/auth/session-store';
import { ConfigService } from '@core/config/config-service';
import { fetchOnFirstInput } from '@core/fetch-on-first-input';
import { AREA_PATHS, portal } from './app.routes';
import type { Areas, Loader, Screens } from './environment';
import { fetchWhenIdle } from './fetch-when-idle';
import { injectSmallPieces } from './small-pieces';

const PORTAL_URL = '/fenwa/';

/**
 * Loads the screens' code early. The router would load the portal only after a reply from the
 * server, and a screen only after its area. Instead, the first screen loads while the user signs
 * in, or during the session check if they're still signed in. Each later screen loads in parallel
 * with its area, and the menu's other screens load while the page is idle.
 */
export function fetchScreensAhead(areas: Areas, screens: Screens): void {
  const { fonts } = inject(DOCUMENT);
  const session = inject(SessionStore);
  const { events } = inject(Router);
  const frame = [portal, () => fonts.load('24px "Material Icons"')];
  const loadersOf = (route: string) => [areas[AREA_PATHS[route.split('/')[0]]], screens[route]];
  const firstScreen = loadersOf(Object.keys(screens)[0]);

  // If the last user may still be signed in, load the portal's code while the page waits for the
  // server's first reply.
  inject(ConfigService).addressesInFile.subscribe(({ server }) => {
    void session.endedSignedIn(server).then((isReturn) => isReturn && tryAll(frame));
  });

  const signIn = new Subject<string[]>();

  fetchOnFirstInput(async () => {
    await tryAll([...frame, ...firstScreen]);
    signIn.next(likelyRoutes(screens));
  });
  events
    .pipe(
      filter((event) => event instanceof RoutesRecognized),
      take(1),
    )
    .subscribe(({ state, url }) => {
      const screen = url.startsWith(PORTAL_URL) ? loadersBelow(state.root) : firstScreen;
      void session.endedSignedIn().then((isReturn) => isReturn && tryAll([...frame, ...screen]));
    });
  events
    .pipe(
      filter((event) => event instanceof NavigationStart),
      skip(1),
      filter(({ url }) => url.startsWith(PORTAL_URL)),
    )
    .subscribe(({ url }) => tryAll(loadersOf(url.slice(PORTAL_URL.length).split('?')[0])));
  fetchWhenIdle(
    injectSmallPieces(),
    (route) => Promise.all(loadersOf(route).map((load) => load?.())),
    signIn,
  );
}

/** What to load before the user's own menu is known: one screen of each area, then the others. */
function likelyRoutes(screens: Screens): string[] {
  const routes = Object.keys(screens);
  const entryOf = (path: string) => routes.find((route) => route.startsWith(path)) ?? path;
  return [...Object.keys(AREA_PATHS).map(entryOf), ...routes];
}

function loadersBelow({ firstChild }: ActivatedRouteSnapshot): Loader[] {
  if (!firstChild) return [];
  return [async () => firstChild.routeConfig?.loadComponent?.(), ...loadersBelow(firstChild)];
}

/** Ignores failures: a file is loaded again when it's needed, and the user is told if that fails. */
function tryAll(loaders: (Loader | undefined)[]): Promise<unknown> {
  return Promise.allSettled(loaders.map(async (load) => load?.()));
}
