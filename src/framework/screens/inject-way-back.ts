import { Location } from '@angular/common';
import { inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';

/**
 * The way from a form to its list. It leaves no stop behind, where "back" would open the form again.
 * Call it as the form opens.
 */
export function injectGoBack(): () => void {
  const [router, route, location] = [inject(Router), inject(ActivatedRoute), inject(Location)];
  const list = () => router.createUrlTree(['../'], { relativeTo: route });
  const opening = router.currentNavigation();
  const isAboveList =
    opening?.trigger === 'imperative' &&
    opening.previousNavigation?.finalUrl?.toString() === list().toString();
  let isLeaving = false;
  return () => {
    if (!isAboveList) return void router.navigateByUrl(list(), { replaceUrl: true });
    // A double click would step back twice.
    if (isLeaving) return;
    isLeaving = true;
    window.addEventListener('popstate', () => (isLeaving = false), { once: true });
    location.back();
  };
}

/**
 * The same once the form is saved. The user may have chosen another place while the save ran, whose
 * code is still loading: that choice counts.
 */
export function injectWayBack(): () => void {
  const [router, goBack] = [inject(Router), injectGoBack()];
  return () => (router.currentNavigation() ? undefined : goBack());
}
