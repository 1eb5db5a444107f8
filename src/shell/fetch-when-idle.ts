import { ApplicationRef, inject } from '@angular/core';
import { exhaustMap, filter } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import type { MenuItemList } from '@framework/frame/toolbar/menu-item';
import { defaultOf } from '@framework/frame/toolbar/menu-tree';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import type { Loader } from './environment';

/**
 * Once the portal shows its first screen, has the small pieces and then the other screens of the
 * menu come, one at a time and only while nothing else is under way. A phone has them on board.
 */
export function fetchWhenIdle(
  smallPieces: Loader[],
  fetchScreen: (route: string) => Promise<unknown>,
): void {
  const app = inject(ApplicationRef);
  const config = inject(ConfigService);
  const toolbar = inject(ToolbarService);

  async function fetchAll(): Promise<void> {
    if (config.isAppMobile() || isSavingData()) return;
    const routes = likelyRoutes(toolbar.getCurrentMenu() ?? []);
    for (const load of [...smallPieces, ...routes.map((route) => () => fetchScreen(route))]) {
      // The page's requests and navigations keep it from being stable.
      await app.whenStable();
      await new Promise((idle) => (globalThis.requestIdleCallback ?? setTimeout)(idle));
      await load();
    }
  }
  toolbar
    .loadStateChange()
    .pipe(
      filter(Boolean),
      // What fails here has gone, or the connection has. Whoever really needs it is told.
      exhaustMap(() => fetchAll().catch(() => {})),
    )
    .subscribe();
}

/** First the screen that each area opens with, in the menu's order. */
function likelyRoutes(menu: MenuItemList): string[] {
  const areas = menu.filter(({ visible }) => visible);
  const screens = areas.map((area) => area.subMenus?.filter(({ visible }) => visible) ?? [area]);
  const entries = [...screens.map(defaultOf), ...screens.flat()];
  return [...new Set(entries.flatMap((entry) => entry?.route || []))];
}

function isSavingData(): boolean {
  const { connection } = navigator as {
    connection?: { saveData?: boolean; effectiveType?: string };
  };
  return !!connection?.saveData || !!connection?.effectiveType?.includes('2g');
}
