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
    // Replace this address in the history. Otherwise "back" would lead here, and be redirected to
    // the sign-in page again.
    void this.#router.navigate([this.#config.getConfigOptionsVal('onSaveUrl')], {
      replaceUrl: true,
    });
    return false;
  }
}
