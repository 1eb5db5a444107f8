import { inject, Injectable, InjectionToken, Injector } from '@angular/core';
import { fetchOnFirstMove } from '../fetch-on-first-move';
import type { openSnackbar, SnackbarData } from './kel-ng-http-snackbar';

/** The bar and Material's overlay would be an eighth of the first load, so they come later. */
export const OPEN_SNACKBAR = new InjectionToken<typeof openSnackbar>('open the message bar', {
  factory: () => {
    const load = () => import('./kel-ng-http-snackbar');
    // By the time a message is due, the network may be gone.
    fetchOnFirstMove(load);
    return (...args) => void load().then((file) => file.openSnackbar(...args));
  },
});

/** The bar at the bottom of the screen. A new message replaces the one that shows. */
@Injectable({ providedIn: 'root' })
export class MessageBar {
  readonly #open = inject(OPEN_SNACKBAR);
  readonly #injector = inject(Injector);

  show(data: SnackbarData, duration = 4000): void {
    this.#open(this.#injector, data, duration);
  }

  /** Text alone, without an icon. */
  showText(message: string, duration?: number): void {
    this.show({ message }, duration);
  }
}
