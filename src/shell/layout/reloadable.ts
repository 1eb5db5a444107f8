import { signal } from '@angular/core';
import { nextTurn } from '@core/next-turn';

/** A part of the layout that builds its content anew after a change of language or identity. */
export abstract class Reloadable {
  readonly loaded = signal(true);

  reload(): void {
    // The redraw is queued before the next turn's work, so the old content is really removed before
    // the new one is built.
    this.loaded.set(false);
    nextTurn(() => this.loaded.set(true));
  }
}
