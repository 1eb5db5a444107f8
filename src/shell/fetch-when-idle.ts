import { ApplicationRef, inject } from '@angular/core';
import {
  catchError,
  concatMap,
  EMPTY,
  filter,
  from,
  map,
  merge,
  Subject,
  switchAll,
  switchMap,
  take,
  takeUntil,
  type Observable,
} from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { whenPersonChanges } from '@core/visit';
import type { MenuItemList } from '@framework/frame/toolbar/menu-item';
import { defaultOf } from '@framework/frame/toolbar/menu-tree';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import type { Loader } from './environment';

/**
 * Once the portal shows its first screen, has the small pieces and then the other screens of the
 * menu come, one at a time and only while nothing else is under way. A phone has them on board.
 * `likely` gives what most menus hold, as soon as someone signs in: the typing leaves time enough.
 */
export function fetchWhenIdle(
  smallPieces: Loader[],
  fetchScreen: (route: string) => Promise<unknown>,
  likely: Observable<string[]>,
): void {
  const app = inject(ApplicationRef);
  const config = inject(ConfigService);
  const toolbar = inject(ToolbarService);

  async function whenIdle(): Promise<void> {
    // The page's requests and navigations keep it from being stable.
    await app.whenStable();
    await new Promise((idle) => (globalThis.requestIdleCallback ?? setTimeout)(idle));
  }
  const menu = toolbar.loadStateChange().pipe(
    filter(Boolean),
    map(() => likelyRoutes(toolbar.getCurrentMenu() ?? [])),
  );
  const fetchAll = (routes: string[]) =>
    from([...smallPieces, ...[...new Set(routes)].map((route) => () => fetchScreen(route))]).pipe(
      concatMap((load) => from(whenIdle()).pipe(switchMap(load))),
      // What fails here has gone, or the connection has. Whoever really needs it is told.
      catchError(() => EMPTY),
    );
  // From the sign-in to the first screen nothing else may take the line.
  const signedIn = new Subject<void>();
  whenPersonChanges(() => signedIn.next());
  const guess = likely.pipe(
    take(1),
    takeUntil(merge(signedIn, menu)),
    map((routes) => fetchAll(routes).pipe(takeUntil(signedIn))),
  );
  merge(guess, menu.pipe(map(fetchAll)))
    .pipe(
      filter(() => !config.isAppMobile() && !isSavingData()),
      switchAll(),
    )
    .subscribe();
}

/** First the screen that each area opens with, in the menu's order. */
function likelyRoutes(menu: MenuItemList): string[] {
  const areas = menu.filter(({ visible }) => visible);
  const screens = areas.map((area) => area.subMenus?.filter(({ visible }) => visible) ?? [area]);
  const entries = [...screens.map(defaultOf), ...screens.flat()];
  return entries.flatMap((entry) => entry?.route || []);
}

function isSavingData(): boolean {
  const { connection } = navigator as {
    connection?: { saveData?: boolean; effectiveType?: string };
  };
  return !!connection?.saveData || !!connection?.effectiveType?.includes('2g');
}
