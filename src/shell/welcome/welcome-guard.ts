import { inject, Injectable } from '@angular/core';
import { Router, type CanActivate } from '@angular/router';
import { ConfigService } from '@core/config/config-service';

/** The welcome screen shows only while no server is known. */
@Injectable({ providedIn: 'root' })
export class WelcomeGuard implements CanActivate {
  readonly #config = inject(ConfigService);
  readonly #router = inject(Router);

  canActivate(): boolean {
    if (!this.#config.getConfigValue('server')) return true;
    // The sign-in page replaces the refused address, which would bounce the back button if left in
    // the history.
    void this.#router.navigate([this.#config.getConfigOptionsVal('onSaveUrl')], {
      replaceUrl: true,
    });
    return false;
  }
}
