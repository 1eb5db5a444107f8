import { DOCUMENT, inject } from '@angular/core';
import { Router, RoutesRecognized, type ActivatedRouteSnapshot } from '@angular/router';
import { filter, take } from 'rxjs';
import { SessionStore } from '@core/auth/session-store';
import { fetchOnFirstMove } from '@core/fetch-on-first-move';
import { portal } from './app.routes';

/** Imports a lazy file. */
export type Loader = () => unknown;

/**
 * The router fetches the portal and its first screen only after a reply from the server. This has
 * them come while the user signs in, or on a return beside the session check.
 */
export function fetchScreensAhead(firstScreen: Loader[]): void {
  const { fonts } = inject(DOCUMENT);
  const session = inject(SessionStore);
  const frame = [portal, () => fonts.load('24px "Material Icons"')];

  fetchOnFirstMove(() => loadAll([...frame, ...firstScreen]));
  inject(Router)
    .events.pipe(
      filter((event) => event instanceof RoutesRecognized),
      take(1),
    )
    .subscribe(({ state, url }) => {
      const screen = url.startsWith('/fenwa/') ? loadersBelow(state.root) : firstScreen;
      void session.endedSignedIn().then((isReturn) => isReturn && loadAll([...frame, ...screen]));
    });
}

function loadersBelow({ firstChild }: ActivatedRouteSnapshot): Loader[] {
  if (!firstChild) return [];
  return [() => firstChild.routeConfig?.loadComponent?.(), ...loadersBelow(firstChild)];
}

/** A failure is told by whoever really needs the file. */
function loadAll(loaders: Loader[]): Promise<unknown> {
  return Promise.allSettled(loaders.map(async (load) => load()));
}
