import { inject, Injectable } from '@angular/core';
import { MatSnackBar } from '@angular/material/snack-bar';
import { KelNgHttpSnackbar, type SnackbarData } from './kel-ng-http-snackbar';

/** The bar at the bottom of the screen. A new message replaces the one that shows. */
@Injectable({ providedIn: 'root' })
export class MessageBar {
  readonly #bar = inject(MatSnackBar);

  show(data: SnackbarData, duration = 4000): void {
    this.#bar.openFromComponent(KelNgHttpSnackbar, { data, duration });
  }

  /** Text alone, without an icon. */
  showText(message: string, duration?: number): void {
    this.show({ message }, duration);
  }
}
