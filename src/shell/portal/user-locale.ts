import { inject, Injectable } from '@angular/core';
import { shippedLocale } from '@core/config/built-in-locales';
import { ConfigService } from '@core/config/config-service';

/** Settles the language that a user's portal opens in. */
@Injectable({ providedIn: 'root' })
export class UserLocale {
  readonly #config = inject(ConfigService);
  /** Each server's own `locale`: after a sign-out the configuration holds the last user's. */
  readonly #configured = new Map<string | undefined, string>();

  /** The first that ships with the client: the user's choice, the organisation's, Portuguese. */
  of(user: { lang: string }): string {
    const server = this.#config.getConfigValue('server');
    const configured = this.#configured.get(server) ?? this.#config.getLanguage();
    this.#configured.set(server, configured);
    return shippedLocale(user.lang) ?? shippedLocale(configured) ?? 'pt';
  }
}
