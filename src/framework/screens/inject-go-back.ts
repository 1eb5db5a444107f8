import { Location } from '@angular/common';
import { inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { fieldOf } from '@framework/values/field-of';

/**
 * Returns the function that leads from a form or page back to its list, without a history entry
 * that would open the form again on "back". Call it when the form is created. `address` is the
 * list's route, if that isn't the parent route.
 */
export function injectGoBack(address = '../'): () => void {
  const [router, route, location] = [inject(Router), inject(ActivatedRoute), inject(Location)];
  const list = () => router.createUrlTree([address], { relativeTo: route });
  const opening = router.currentNavigation();
  // After a reload, the navigation may have ended before the form is created.
  const state = opening ? opening.extras.state : location.getState();
  const isAboveList =
    !!fieldOf(state, 'isAboveList') ||
    (opening?.trigger === 'imperative' &&
      opening.previousNavigation?.finalUrl?.toString() === list().toString());
  // If the list comes right before the form in the history, remember that in the form's entry:
  // "back" from a later screen may open the form again.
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
 * Like `injectGoBack`, for a form that was saved. The function does nothing if the user has chosen
 * another screen during the save, and that is still loading: their choice counts.
 */
export function injectGoBackAfterSave(): () => void {
  const [router, goBack] = [inject(Router), injectGoBack()];
  return () => (router.currentNavigation() ? undefined : goBack());
}
