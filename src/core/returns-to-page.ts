import { DOCUMENT, inject } from '@angular/core';
import { filter, fromEvent } from 'rxjs';

/** Emits when the user comes back to the page, or to the app. Call it in an injection context. */
export function returnsToPage() {
  const page = inject(DOCUMENT);
  return fromEvent(page, 'visibilitychange').pipe(filter(() => !page.hidden));
}
