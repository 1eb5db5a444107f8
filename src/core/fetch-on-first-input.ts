import { DOCUMENT, inject } from '@angular/core';

/** Loads a lazy file at the user's first click or key, before it's needed. */
export function fetchOnFirstInput(load: () => Promise<unknown>): void {
  const page = inject(DOCUMENT);
  // Ignore a failure: the code that needs the file imports it again, and handles that.
  const fetch = () => load().catch(() => {});
  for (const event of ['pointerdown', 'keydown', 'input']) {
    page.addEventListener(event, fetch, { once: true, capture: true });
  }
}
