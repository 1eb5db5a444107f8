import { inject, Injectable } from '@angular/core';
import { Router, type CanActivate } from '@angular/router';
import { ConfigService } from './config-service';

/** Opens the page for the server's address only in the phone app. */
@Injectable({ providedIn: 'root' })
export class ConfigGuard implements CanActivate {
  readonly #config = inject(ConfigService);
  readonly #router = inject(Router);

  canActivate(): boolean {
    if (this.#config.isAppMobile()) return true;
    void this.#router.navigate([this.#config.getConfigOptionsVal('onSaveUrl')], {
      replaceUrl: true,
    });
    return false;
  }
}
