import { HttpClient } from '@angular/common/http';
import { inject } from '@angular/core';
import {
  defer,
  filter,
  first,
  firstValueFrom,
  map,
  merge,
  repeat,
  Subject,
  tap,
  timeout,
  timer,
} from 'rxjs';
import { ConfigService } from '../config/config-service';
import { OUTDATED, type ApiResponse } from '../http/api-response';
import { HttpApiService } from '../http/http-api-service';
import { isAnswer } from './auth-user';
import { OwedSignOut } from './owed-sign-out';
import { SessionStore } from './session-store';

/** How long a silent server is left alone before it is asked again who is signed in. */
const SILENCE_MS = 5000;

/**
 * Asks the server who is signed in, until the server itself has answered, however long that takes.
 * `onSilence` hears of each time that it has not. Call it in an injection context.
 */
export function injectSessionCheck(onSilence: () => void) {
  const api = inject(HttpApiService);
  const http = inject(HttpClient);
  const config = inject(ConfigService);
  const store = inject(SessionStore);
  const signOut = inject(OwedSignOut);
  const tries = new Subject<void>();
  /** The question that went out beside the server's configuration. */
  let early: { address: string; reply: Promise<ApiResponse | undefined> } | undefined;

  config.likely.subscribe(({ server, api }) => void askEarly(server, api));

  /** A "node" server wants a token, and none is sent before its server is configured. */
  async function askEarly(server: string, base?: string): Promise<void> {
    if (!base || config.getEnv().services === 'node') return;
    if (!(await store.endedSignedIn(server))) return;
    const address = `${base}auth/${config.getClientLocation()}/web/login`;
    const check = http.get(address).pipe(
      timeout(SILENCE_MS),
      map((reply) => api.handleResponse(reply)),
      filter((reply) => reply.status > 0 && isAnswer(reply)),
    );
    // Without an answer, or after a refusal, it is asked for again in its turn.
    const reply = firstValueFrom(check).catch(() => undefined);
    early = { address, reply };
  }

  /** Nothing after a silence. Outdated where the device knows that nobody can be signed in. */
  async function askOnce(): Promise<ApiResponse | undefined> {
    if (await signOut.isOwed()) {
      early = undefined;
      void signOut.send();
      return OUTDATED;
    }
    if (await config.ensureLoaded()) {
      const address = api.addressOf(config.restPath('auth/{client}/{source}/login'));
      const earlyReply = early?.address === address ? await early.reply : undefined;
      early = undefined;
      const reply = earlyReply ?? (await firstValueFrom(api.get(address, {}, { quiet: true })));
      if (isAnswer(reply)) return reply;
    }
    return (await store.endedSignedIn()) ? undefined : OUTDATED;
  }

  return {
    ask: () =>
      defer(askOnce).pipe(
        tap((reply) => reply ?? onSilence()),
        repeat({ delay: () => merge(tries, timer(SILENCE_MS)) }),
        first((reply) => !!reply),
      ),
    /** Asks a silent server again at once. */
    tryAgain: () => tries.next(),
  };
}
