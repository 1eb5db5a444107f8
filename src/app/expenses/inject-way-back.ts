import { inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';

/** The way from a form to its list. */
export function injectGoBack(): () => void {
  const [router, route] = [inject(Router), inject(ActivatedRoute)];
  return () => void router.navigate(['../'], { relativeTo: route });
}

/**
 * The same once the form is saved. The user may have chosen another place while the save ran, whose
 * code is still loading: that choice counts.
 */
export function injectWayBack(): () => void {
  const [router, goBack] = [inject(Router), injectGoBack()];
  return () => (router.currentNavigation() ? undefined : goBack());
}
