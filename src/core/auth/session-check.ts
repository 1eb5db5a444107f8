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
/** The longest pause between two tries while the server gives no reply. */
const LONGEST_PAUSE_MS = 20_000;

/** Why it isn't known yet who is signed in. `said` is the reason that the server itself gave. */
export type Unsettled = 'switching' | 'silent' | { said: string };

/**
 * Returns functions that ask the server who is signed in. `ask` does so until that's known, and
 * calls `onWait` after each try without a result. Call this in an injection context.
 */
export function injectSessionCheck(onWait: (reason: Unsettled) => void) {
  const api = inject(HttpApiService);
  const config = inject(ConfigService);
  const store = inject(SessionStore);
  const signOut = inject(OwedSignOut);
  const openSession = injectOpenSession();
  const tries = new Subject<void>();
  let switching = false;
  /** The session check that went out together with the request for the server's configuration. */
  let early: { address: string; reply: Promise<ApiResponse | undefined> } | undefined;

  config.addressesInFile.subscribe(({ server, api }) => void askEarly(server, api));

  /**
   * Sends the first session check early, except to a "node" server: that needs a token, which isn't
   * sent before the configuration has loaded.
   */
  async function askEarly(server: string, base?: string): Promise<void> {
    if (!base || config.getEnv().services === 'node') return;
    if (!(await store.endedSignedIn(server)) || (await store.get('switch', server))) return;
    const address = `${base}auth/${config.getClientLocation()}/web/login`;
    // If there is no reply, or a refusal, `askOnce` repeats the session check.
    const reply = openSession
      .ask(address)
      .then((it) => (it.status > 0 && signedInBy(it) !== undefined ? it : undefined));
    early = { address, reply };
  }

  /**
   * Whether a switch of identity from before a reload may still be under way: the server still
   * names the former user. It might handle a request sent now as another user's.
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
   * Resolves to `undefined` while it isn't known who is signed in, and to `OUTDATED` if the device
   * knows that nobody is.
   */
  async function askOnce(): Promise<ApiResponse | undefined> {
    const debt = await signOut.debt();
    if (debt) {
      early = undefined;
      if (debt !== OWED_LATER) void signOut.send();
      return OUTDATED;
    }
    let reason: Unsettled = 'silent';
    switching = false;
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
        switching = true;
        reason = 'switching';
      } else if (reply.status === 0) reason = { said: flattenMessage(reply.message) };
    }
    if (!(await store.endedSignedIn())) return OUTDATED;
    onWait(reason);
    return undefined;
  }

  /** The longer the server is silent, the less often it's asked: it may be overloaded. */
  const pause = (count: number) =>
    timer(switching ? SWITCH_MS : Math.min(SILENCE_MS * 2 ** (count - 1), LONGEST_PAUSE_MS));

  return {
    ask: () =>
      defer(askOnce).pipe(
        repeat({ delay: (count) => merge(tries, pause(count)) }),
        first((reply) => !!reply),
      ),
    /** Like `ask`, but sends a single request, whatever the reply. */
    askPlainly: () => openSession.ask(openSession.address()),
    /** Repeats the session check now, without waiting for the pause to end. */
    tryAgain: () => tries.next(),
  };
}
