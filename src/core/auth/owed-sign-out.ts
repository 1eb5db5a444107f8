import { HttpClient, HttpContext } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import {
  catchError,
  firstValueFrom,
  from,
  map,
  mergeMap,
  of,
  Subject,
  switchMap,
  takeUntil,
  timeout,
} from 'rxjs';
import { ConfigService } from '../config/config-service';
import { ownTexts } from '../config/own-texts';
import { UNREACHABLE_TEXTS, type ApiResponse } from '../http/api-response';
import { HttpApiService } from '../http/http-api-service';
import { WITHOUT_TOKEN } from '../http/without-token';
import { LONG_MESSAGE_MS, MessageBar } from '../message-bar/message-bar';
import { injectOpenSession } from './open-session';
import { SessionStore } from './session-store';

const PATIENCE_MS = 20_000;
/** How long a sign-in waits for the sign-out of the previous session. */
const LAST_TRY_MS = 5000;

/** Stored for a sign-out that the server hasn't confirmed. It's sent again at the next chance. */
export const OWED = '1';
/**
 * Stored for a sign-out that must not be sent yet: its session is needed to change an expired
 * password, perhaps in another tab.
 */
export const OWED_LATER = '2';

/**
 * Handles a sign-out that the server hasn't confirmed yet. Its session may still be open through a
 * cookie, which scripts can't remove. So the device remembers that a sign-out is owed, and lets
 * nobody use that session. This ends when the server confirms the sign-out, or when a new sign-in
 * replaces the session.
 */
@Injectable({ providedIn: 'root' })
export class OwedSignOut {
  readonly #http = inject(HttpClient);
  readonly #api = inject(HttpApiService);
  readonly #config = inject(ConfigService);
  readonly #store = inject(SessionStore);
  readonly #bar = inject(MessageBar);
  readonly #openSession = injectOpenSession();
  readonly #texts = ownTexts({
    pt: {
      unreachable: UNREACHABLE_TEXTS.pt,
      notEnded:
        'A sessão anterior ainda está aberta. Tente de novo, entre com a sua senha, ou avise os Recursos Humanos.',
    },
    en: {
      unreachable: UNREACHABLE_TEXTS.en,
      notEnded:
        'The previous session is still open. Try again, sign in with your password, or tell Human Resources.',
    },
  });
  readonly #calledOff = new Subject<void>();
  /** The requests under way, by server. */
  readonly #tries = new Map<string, Promise<void>>();
  /** Tokens that a first try has removed from the device, by server. The next try needs them. */
  readonly #tokens = new Map<string, string>();

  /** Remembers that a sign-out is owed. Other tabs with the same session notice that, too. */
  async owe(server?: string, debt = OWED): Promise<void> {
    await Promise.all([
      this.#store.set('signOutOwed', debt, server),
      this.#store.remove('user', server),
    ]);
  }

  debt(): Promise<string | undefined> {
    return this.#store.get('signOutOwed');
  }

  /**
   * Call this when no sign-out is owed any more: somebody has signed in since, or there is no
   * session.
   */
  async forget(): Promise<void> {
    await this.#clear();
    this.callOff();
  }

  /**
   * Sends the sign-out with the stored token, and removes that token from the device. If a sign-out
   * is already under way, waits for that one instead.
   */
  send(): Promise<void> {
    const server = this.#store.server();
    const attempt =
      this.#tries.get(server) ??
      this.#post().then(async (isDone) => {
        this.#tries.delete(server);
        if (isDone) await this.#clear(server);
      });
    this.#tries.set(server, attempt);
    return attempt;
  }

  /**
   * Call this before a sign-in: it tries an owed sign-out once more. Resolves to `false` if the
   * user has chosen another server meanwhile.
   */
  async settle(): Promise<boolean> {
    const server = this.#store.server();
    // Cancel a request that is under way: it may be stuck, while a new one gets through.
    this.callOff();
    await this.#tries.get(server);
    if (await this.debt()) {
      const limit = setTimeout(() => this.callOff(), LAST_TRY_MS);
      await this.send();
      clearTimeout(limit);
    }
    return server === this.#store.server();
  }

  /**
   * Call this before the user goes to an identity provider: afterwards nobody could tell their new
   * session from an old one. If an old one may still be open, shows a message and resolves to
   * `false`.
   */
  async checkEnded(): Promise<boolean> {
    if (!(await this.debt())) return true;
    const user = await this.#openSession.user();
    const { notEnded, unreachable } = this.#texts();
    if (user === null) await this.forget();
    else this.#bar.show({ message: user ? notEnded : unreachable, status: 0 }, LONG_MESSAGE_MS);
    return user === null;
  }

  /** Cancels the request under way: its late reply would clear the cookie of a newer session. */
  callOff(): void {
    this.#calledOff.next();
  }

  /**
   * Sends the sign-out. Uses `HttpClient`, because `HttpApiService` would show a failure, and take
   * a refusal for a lost session.
   */
  #post(): Promise<boolean> {
    const address = this.#api.addressOf(this.#config.restPath('auth/{client}/{source}/logout'));
    const context = new HttpContext().set(WITHOUT_TOKEN, true);
    const answered = from(this.#takeToken()).pipe(
      switchMap((token) =>
        this.#http.post(address, {}, { context, headers: token ? { Authorization: token } : {} }),
      ),
      map((reply) => this.#api.handleResponse(reply)),
      timeout(PATIENCE_MS),
      catchError((failure) => of(this.#api.handleError(failure))),
      mergeMap((reply) => this.#isDone(reply)),
      takeUntil(this.#calledOff),
    );
    return firstValueFrom(answered, { defaultValue: false });
  }

  async #takeToken(server = this.#store.server()): Promise<string | undefined> {
    const stored = this.#store.token();
    void this.#store.removeTokens();
    const token = (await stored) ?? this.#tokens.get(server);
    if (token) this.#tokens.set(server, token);
    return token;
  }

  async #clear(server = this.#store.server()): Promise<void> {
    this.#tokens.delete(server);
    await this.#store.remove('signOutOwed', server);
  }

  /** Whether the session has ended. A refusal doesn't end it, nor does an error of a gateway. */
  async #isDone({ status, withoutEnvelope, httpStatus, id }: ApiResponse): Promise<boolean> {
    // Some servers confirm without an envelope, but a gateway's reply has none either: check the
    // session.
    if (withoutEnvelope || httpStatus === 200) return (await this.#openSession.user()) === null;
    // A gateway's JSON may have a `status` too, but that's an HTTP status, such as 502.
    return (status > 0 && status < 100) || id === 401;
  }
}
