import { signal } from '@angular/core';
import { nextTurn } from '@core/next-turn';

/** A part of the layout that builds its content anew after a change of language or identity. */
export abstract class Reloadable {
  readonly loaded = signal(true);

  reload(): void {
    // Angular renders before the next turn, so it removes the old content before it creates the
    // new.
    this.loaded.set(false);
    nextTurn(() => this.loaded.set(true));
  }
}
