import { signal } from '@angular/core';
import { nextTurn } from '@core/next-turn';

/** A part of the layout that builds its content anew after a change of language or identity. */
export abstract class Reloadable {
  readonly loaded = signal(true);

  reload(): void {
    // The redraw that this asks for is queued before the next turn's work, so the content does go.
    this.loaded.set(false);
    nextTurn(() => this.loaded.set(true));
  }
}
