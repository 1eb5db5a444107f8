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
/** How long a sign-in waits for the sign-out before it. */
const LAST_TRY_MS = 5000;

/**
 * Marks a sign-out that the server has yet to confirm, and that is sent again at the next chance.
 */
export const OWED = '1';
/**
 * Marks one that is not sent yet: its session serves to change an expired password, perhaps right
 * now on another tab.
 */
export const OWED_LATER = '2';

/**
 * The sign-out that a server has not confirmed yet. Its session may live on in a cookie that no
 * script can remove, so the device remembers the debt, and lets nobody in on that session. Only the
 * server's own word ends the debt, or the next sign-in, which puts another session in its place.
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
        'A sessão anterior ainda não terminou no servidor. Tente de novo, entre com a sua senha, ou avise quem gere a aplicação.',
    },
    en: {
      unreachable: UNREACHABLE_TEXTS.en,
      notEnded:
        'The former session has not ended on the server yet. Try again, sign in with your password, or tell whoever runs this application.',
    },
  });
  readonly #calledOff = new Subject<void>();
  /** The requests under way, by server. */
  readonly #tries = new Map<string, Promise<void>>();
  /** The token that a try has taken off the device, by server: the next one is for the same session. */
  readonly #tokens = new Map<string, string>();

  /** Remembers that the server has yet to end the session. Other tabs in it hear of that too. */
  async owe(server?: string, debt = OWED): Promise<void> {
    await Promise.all([
      this.#store.set('signOutOwed', debt, server),
      this.#store.remove('user', server),
    ]);
  }

  debt(): Promise<string | undefined> {
    return this.#store.get('signOutOwed');
  }

  /** Nothing is owed any more: somebody has signed in since, or the server knows of no session. */
  async forget(): Promise<void> {
    await this.#clear();
    this.callOff();
  }

  /** Takes the token off the device and sends it with the sign-out, unless one is under way. */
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

  /** Before a sign-in: one last try. False when another server was chosen meanwhile. */
  async settle(): Promise<boolean> {
    const server = this.#store.server();
    // A request that is under way may be lost, where another gets through.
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
   * Before a provider's page, whose new session nobody could tell from one that is still to be
   * ended. False while such a one may live on, and the user is told.
   */
  async isOver(): Promise<boolean> {
    if (!(await this.debt())) return true;
    const user = await this.#openSession.user();
    const { notEnded, unreachable } = this.#texts();
    if (user === null) await this.forget();
    else this.#bar.show({ message: user ? notEnded : unreachable, status: 0 }, LONG_MESSAGE_MS);
    return user === null;
  }

  /** Cuts the request off: its late reply would clear the cookie of a newer session. */
  callOff(): void {
    this.#calledOff.next();
  }

  /** Past `HttpApiService`: a failure is nothing to tell, and a refusal no lost session. */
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

  /** After a refusal the session lives on, and an HTTP error may be a gateway's. */
  async #isDone({ status, bare, httpStatus, id }: ApiResponse): Promise<boolean> {
    // Some servers confirm without an envelope.
    if (bare || httpStatus === 200) return (await this.#openSession.user()) === null;
    // A gateway may put its HTTP status into a document of its own.
    return (status > 0 && status < 100) || id === 401;
  }
}
