import { Location } from '@angular/common';
import { inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { fieldOf } from '@framework/values/field-of';

/**
 * The way from a form or a page to its list. It leaves no stop behind, where "back" would open the
 * form again. Call it as the form opens. `address` is the list's, where that is not one step up.
 */
export function injectGoBack(address = '../'): () => void {
  const [router, route, location] = [inject(Router), inject(ActivatedRoute), inject(Location)];
  const list = () => router.createUrlTree([address], { relativeTo: route });
  const opening = router.currentNavigation();
  // After a reload the form may open only once the navigation to it has ended.
  const state = opening ? opening.extras.state : location.getState();
  const isAboveList =
    !!fieldOf(state, 'isAboveList') ||
    (opening?.trigger === 'imperative' &&
      opening.previousNavigation?.finalUrl?.toString() === list().toString());
  // The history keeps this with the form, for when "back" from a later screen opens it again.
  if (isAboveList) {
    location.replaceState(location.path(), '', { ...(location.getState() as object), isAboveList });
  }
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
 * The same way, for a form that was saved. The user may have chosen another place while the save
 * ran, whose code is still loading: that choice counts.
 */
export function injectWayBack(): () => void {
  const [router, goBack] = [inject(Router), injectGoBack()];
  return () => (router.currentNavigation() ? undefined : goBack());
}
