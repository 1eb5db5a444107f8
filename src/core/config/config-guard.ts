import { inject, Injectable } from '@angular/core';
import { Router, type CanActivate } from '@angular/router';
import { ConfigService } from './config-service';

/** Before sign-in only the phone app may choose its server. */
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
