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
import { whenPersonChanges } from '@core/user-session';
import type { MenuItemList } from '@framework/frame/toolbar/menu-item';
import { defaultOf } from '@framework/frame/toolbar/menu-tree';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import type { Loader } from './environment';

/**
 * After the portal has shown its first screen, loads `smallPieces` and then the menu's other
 * screens, one at a time and only while the page is idle. The phone app needs none of this: it
 * contains all code. When the user begins to sign in, `likely` emits the routes that most menus
 * have. Their screens load while the user types.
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
    // The app is stable when no request or navigation is under way.
    await app.whenStable();
    await new Promise((idle) => (globalThis.requestIdleCallback ?? setTimeout)(idle));
  }
  const menu = toolbar.loadStateChange().pipe(
    filter(Boolean),
    map(() => menuRoutes(toolbar.getCurrentMenu() ?? [])),
  );
  const fetchAll = (routes: string[]) =>
    from([...smallPieces, ...[...new Set(routes)].map((route) => () => fetchScreen(route))]).pipe(
      concatMap((load) => from(whenIdle()).pipe(switchMap(load))),
      // Stop without an error. If the user opens a screen that can't be loaded, they see one then.
      catchError(() => EMPTY),
    );
  // Stop loading ahead at sign-in, so that it doesn't slow down the first screen.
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

/** The routes of the menu's screens. The screens that the areas open with come first. */
function menuRoutes(menu: MenuItemList): string[] {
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
