import { inject } from '@angular/core';
import { defer, first, firstValueFrom, merge, repeat, Subject, timer } from 'rxjs';
import { ConfigService } from '../config/config-service';
import { OUTDATED, type ApiResponse } from '../http/api-response';
import { flattenMessage } from '../http/flatten-message';
import { HttpApiService } from '../http/http-api-service';
import { SHORT_LIMIT_MS } from '../http/time-limit';
import { signedInBy, type UserRecord } from './auth-user';
import { injectOpenSession, SILENCE_MS } from './open-session';
import { OWED_LATER, OwedSignOut } from './owed-sign-out';
import { SessionStore } from './session-store';

/** How long to wait before asking again while the server is changing who is signed in. */
const SWITCH_MS = 1000;

/**
 * Why nobody knows yet who is signed in. `said` holds what the server itself gave as the reason.
 */
export type Unsettled = 'switching' | 'silent' | { said: string };

/**
 * Asks the server who is signed in, until the server itself has answered, however long that takes.
 * `onWait` hears of each time that it has not. Call it in an injection context.
 */
export function injectSessionCheck(onWait: (reason: Unsettled) => void) {
  const api = inject(HttpApiService);
  const config = inject(ConfigService);
  const store = inject(SessionStore);
  const signOut = inject(OwedSignOut);
  const openSession = injectOpenSession();
  const tries = new Subject<void>();
  let pause = SILENCE_MS;
  /** The session check that went out together with the request for the server's configuration. */
  let early: { address: string; reply: Promise<ApiResponse | undefined> } | undefined;

  config.likely.subscribe(({ server, api }) => void askEarly(server, api));

  /** A "node" server wants a token, and none is sent before its server is configured. */
  async function askEarly(server: string, base?: string): Promise<void> {
    if (!base || config.getEnv().services === 'node') return;
    if (!(await store.endedSignedIn(server)) || (await store.get('switch', server))) return;
    const address = `${base}auth/${config.getClientLocation()}/web/login`;
    // Without an answer, or after a refusal, `askOnce` makes the session check anew.
    const reply = openSession
      .ask(address)
      .then((it) => (it.status > 0 && signedInBy(it) !== undefined ? it : undefined));
    early = { address, reply };
  }

  /**
   * Whether the answer still names whoever was switching identity when the page was left. The server
   * may be at it yet, and would then take the next request for somebody else's.
   */
  async function isSwitching(open: string | undefined, reply: ApiResponse): Promise<boolean> {
    if (!open) return false;
    const [former, since] = open.split(' ');
    const [record] = reply.message as (UserRecord | null)[];
    const isFormer = String(record?.userId) === former;
    if (isFormer && Math.abs(Date.now() - Number(since)) < SHORT_LIMIT_MS) return true;
    await store.remove('switch');
    return false;
  }

  /**
   * Gives no reply while nobody knows who is signed in, and `OUTDATED` where the device knows that
   * nobody can be.
   */
  async function askOnce(): Promise<ApiResponse | undefined> {
    const debt = await signOut.debt();
    if (debt) {
      early = undefined;
      if (debt !== OWED_LATER) void signOut.send();
      return OUTDATED;
    }
    let reason: Unsettled = 'silent';
    pause = SILENCE_MS;
    if (await config.ensureLoaded()) {
      const open = await store.get('switch');
      const earlyReply = early?.address === openSession.address() ? await early.reply : undefined;
      early = undefined;
      const reply =
        earlyReply ??
        (await firstValueFrom(api.read(openSession.address(), {}, { quiet: true, heavy: false })));
      if (reply.outdated) return reply;
      if (signedInBy(reply) !== undefined) {
        const isOpen = await isSwitching(open, reply);
        // Another tab may have signed out meanwhile.
        if (!isOpen) return (await signOut.debt()) ? OUTDATED : reply;
        pause = SWITCH_MS;
        reason = 'switching';
      } else if (reply.status === 0) reason = { said: flattenMessage(reply.message) };
    }
    if (!(await store.endedSignedIn())) return OUTDATED;
    onWait(reason);
    return undefined;
  }

  return {
    ask: () =>
      defer(askOnce).pipe(
        repeat({ delay: () => merge(tries, timer(pause)) }),
        first((reply) => !!reply),
      ),
    /** Asks once, and takes any answer. */
    askPlainly: () => openSession.ask(openSession.address()),
    /** Asks a silent server again at once. */
    tryAgain: () => tries.next(),
  };
}
