import { inject, Injectable } from '@angular/core';
import { shippedLocale } from '@core/config/built-in-locales';
import { ConfigService } from '@core/config/config-service';

/** Decides in which language a user's portal opens. */
@Injectable({ providedIn: 'root' })
export class UserLocale {
  readonly #config = inject(ConfigService);
  /**
   * The `locale` that each server is configured with. Kept, because the portal replaces the one in
   * `ConfigService` by the user's.
   */
  readonly #configured = new Map<string | undefined, string>();

  /** The user's language or else the organisation's, if the client has it. Otherwise Portuguese. */
  of(user: { lang: string }): string {
    const server = this.#config.getConfigValue('server');
    const configured = this.#configured.get(server) ?? this.#config.getLanguage();
    this.#configured.set(server, configured);
    return shippedLocale(user.lang) ?? shippedLocale(configured) ?? 'pt';
  }
}
