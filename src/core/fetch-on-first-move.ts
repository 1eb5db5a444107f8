import { DOCUMENT, inject } from '@angular/core';

/** Fetches a lazy file once the user first touches or types: after the first load, before it is needed. */
export function fetchOnFirstMove(load: () => Promise<unknown>): void {
  const page = inject(DOCUMENT);
  // A failure is told by whoever really needs the file.
  const fetch = () => load().catch(() => {});
  for (const event of ['pointerdown', 'keydown', 'input']) {
    page.addEventListener(event, fetch, { once: true, capture: true });
  }
}
