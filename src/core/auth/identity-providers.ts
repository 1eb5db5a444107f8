import { HttpClient } from '@angular/common/http';
import { DOCUMENT, inject, Injectable } from '@angular/core';
import { map, of, timeout, type Observable } from 'rxjs';
import { InAppBrowser } from '@device/in-app-browser';
import { ConfigService } from '../config/config-service';
import { ownTexts } from '../config/own-texts';
import type { ApiResponse } from '../http/api-response';
import { injectAskAgain } from '../http/ask-again';
import { HttpApiService } from '../http/http-api-service';
import { SHORT_LIMIT_MS } from '../http/time-limit';

export type SignInProviders = Record<string, { enabled?: boolean; label?: string } | null>;

/** Reads which external identity providers the server offers, and opens their sign-in pages. */
@Injectable({ providedIn: 'root' })
export class IdentityProviders {
  readonly #api = inject(HttpApiService);
  readonly #http = inject(HttpClient);
  readonly #askAgain = injectAskAgain();
  readonly #config = inject(ConfigService);
  readonly #document = inject(DOCUMENT);
  readonly #browser = inject(InAppBrowser);
  readonly #browserTexts = ownTexts({
    pt: { missing: 'indisponível', unsupported: 'Funcionalidade não suportada' },
    en: { missing: 'is not available', unsupported: 'This feature is not supported' },
  });

  /** Read with the plain HTTP client, so that a failure shows no message. */
  read(): Observable<SignInProviders | undefined> {
    const address = this.#addressOf('providers');
    if (!address.includes('://')) return of(undefined);
    return this.#http.get<Partial<ApiResponse<SignInProviders>> | null>(address).pipe(
      this.#askAgain(),
      timeout(SHORT_LIMIT_MS),
      map((reply) => {
        // A reply without status comes from a gateway. Taken for "no providers", it would hide the
        // button that some users need to sign in.
        if (reply && reply.status === undefined) throw new Error('The providers could not be read');
        return Number(reply?.status) > 0 ? reply?.message?.[0] : undefined;
      }),
    );
  }

  /**
   * Opens a provider's page: in the phone app over the app, and in a browser in place of this page
   * or, with `isBeside`, in a second window. Resolves to `false` if the page can't be opened.
   */
  async open(key: string, isBeside: boolean): Promise<boolean> {
    const address = this.#addressOf(encodeURIComponent(key));
    const isApp = this.#config.isAppMobile();
    if (!isApp && !isBeside) {
      this.#document.location.assign(address);
      return true;
    }
    const warning = await this.#browser.open(isApp ? `${address}?mobile=1` : address).then(
      (outcome) =>
        ({
          shown: undefined,
          missing: `${this.#browser.name} ${this.#browserTexts().missing}`,
          unsupported: this.#browserTexts().unsupported,
        })[outcome],
      (error: unknown) => error,
    );
    if (warning) this.#api.handleErrorMessage(warning, {}, 0);
    return !warning;
  }

  #addressOf(segment: string): string {
    const { services, server, api, client = '' } = this.#config.getConfig();
    const base = (services === 'node' ? server : api) ?? '';
    return `${base}auth/${segment}/${client.toLowerCase()}`;
  }
}
