import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';

/**
 * Whether a route opens the tab as a page of its own. Only then does it follow the colleague
 * picker: a tab container rebuilds its tabs for each employee. Call it in an injection context.
 */
export function standsAlone(tab: object): boolean {
  return inject(ActivatedRoute, { optional: true })?.component === tab.constructor;
}
