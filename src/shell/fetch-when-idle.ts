import { ApplicationRef, inject } from '@angular/core';
import {
  catchError,
  concatMap,
  EMPTY,
  filter,
  from,
  map,
  merge,
  switchMap,
  take,
  takeUntil,
  type Observable,
} from 'rxjs';
import { ConfigService } from '@core/config/config-service';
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

  async function fetchOne(load: Loader): Promise<void> {
    // The page's requests and navigations keep it from being stable.
    await app.whenStable();
    await new Promise((idle) => (globalThis.requestIdleCallback ?? setTimeout)(idle));
    await load();
  }
  const menu = toolbar.loadStateChange().pipe(
    filter(Boolean),
    map(() => likelyRoutes(toolbar.getCurrentMenu() ?? [])),
  );
  merge(likely.pipe(take(1), takeUntil(menu)), menu)
    .pipe(
      filter(() => !config.isAppMobile() && !isSavingData()),
      switchMap((routes) =>
        from([
          ...smallPieces,
          ...[...new Set(routes)].map((route) => () => fetchScreen(route)),
        ]).pipe(
          concatMap(fetchOne),
          // What fails here has gone, or the connection has. Whoever really needs it is told.
          catchError(() => EMPTY),
        ),
      ),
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
