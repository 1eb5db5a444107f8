import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';

/**
 * Whether a route opens the tab by itself: then it offers the picker, and follows it. A container
 * makes its tabs anew for another employee. Call it in an injection context.
 */
export function standsAlone(tab: object): boolean {
  return inject(ActivatedRoute, { optional: true })?.component === tab.constructor;
}
