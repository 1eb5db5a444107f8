import { HttpClient, HttpContext, type HttpErrorResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import {
  catchError,
  firstValueFrom,
  from,
  map,
  of,
  Subject,
  switchMap,
  takeUntil,
  timeout,
} from 'rxjs';
import { ConfigService } from '../config/config-service';
import { HttpApiService } from '../http/http-api-service';
import { WITHOUT_TOKEN } from '../http/without-token';
import { SessionStore } from './session-store';

const PATIENCE_MS = 20_000;
/** How long a sign-in waits for the sign-out before it. */
const LAST_TRY_MS = 5000;

/**
 * The sign-out that a server has not answered yet. Its session may live on in a cookie that no
 * script can remove, so the device remembers the debt, and lets nobody in on that session.
 */
@Injectable({ providedIn: 'root' })
export class OwedSignOut {
  readonly #http = inject(HttpClient);
  readonly #api = inject(HttpApiService);
  readonly #config = inject(ConfigService);
  readonly #store = inject(SessionStore);
  readonly #calledOff = new Subject<void>();
  /** The requests under way, by server. */
  readonly #tries = new Map<string, Promise<void>>();

  owe(server?: string): Promise<void> {
    return this.#store.set('signOutOwed', '1', server);
  }

  async isOwed(): Promise<boolean> {
    return !!(await this.#store.get('signOutOwed'));
  }

  /** Takes the token off the device and sends it with the sign-out, unless one is under way. */
  send(): Promise<void> {
    const server = this.#store.server();
    const attempt =
      this.#tries.get(server) ??
      this.#post().then(async (isAnswered) => {
        this.#tries.delete(server);
        if (isAnswered) await this.#store.remove('signOutOwed', server);
      });
    this.#tries.set(server, attempt);
    return attempt;
  }

  /**
   * Before a sign-in: one last try, and then it is forgotten, so that it never ends the new session.
   * False when another server was chosen meanwhile.
   */
  async settle(): Promise<boolean> {
    const server = this.#store.server();
    if (await this.isOwed()) {
      const limit = setTimeout(() => this.callOff(), LAST_TRY_MS);
      await this.send();
      clearTimeout(limit);
      await this.#store.remove('signOutOwed', server);
    }
    return server === this.#store.server();
  }

  /** Cuts the request off: its late reply would clear the cookie of a newer session. */
  callOff(): void {
    this.#calledOff.next();
  }

  /** Past `HttpApiService`: a failure is nothing to tell, and a refusal no lost session. */
  #post(): Promise<boolean> {
    const address = this.#api.addressOf(this.#config.restPath('auth/{client}/{source}/logout'));
    const context = new HttpContext().set(WITHOUT_TOKEN, true);
    const answered = from(this.#store.token()).pipe(
      switchMap((token) =>
        this.#http.post(address, {}, { context, headers: token ? { Authorization: token } : {} }),
      ),
      map(() => true),
      timeout(PATIENCE_MS),
      // HTTP 4xx is the server's refusal; a 5xx or a foreign page may come from whatever stands before it.
      catchError(({ status }: HttpErrorResponse) => of(status >= 400 && status < 500)),
      takeUntil(this.#calledOff),
    );
    void this.#store.removeTokens();
    return firstValueFrom(answered, { defaultValue: false });
  }
}
