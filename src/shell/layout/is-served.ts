import type { ActivatedRoute } from '@angular/router';

/** Whether this build has a route for the address below `parent`, so that a button can open it. */
export function isServed(address: string, parent: ActivatedRoute): boolean {
  const routes = parent.routeConfig?.children ?? [];
  return routes.some(({ path }) => `${address}/`.startsWith(`${path}/`));
}
