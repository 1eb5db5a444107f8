import { inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';

/**
 * The way from a saved form to its list. The user may have chosen another place while the save ran,
 * whose code is still loading: that choice counts.
 */
export function injectWayBack(): () => void {
  const [router, route] = [inject(Router), inject(ActivatedRoute)];
  return () => {
    if (!router.currentNavigation()) void router.navigate(['../'], { relativeTo: route });
  };
}
