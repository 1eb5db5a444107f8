import { inject, Injectable, untracked } from '@angular/core';
import { DeviceStorage, type SessionEntry, type StorageKey } from '@device/device-storage';
import { ConfigService } from '../config/config-service';

const TOKENS = ['jwt', 'cookie'] as const;
/**
 * How long the phone app waits for a session from an identity provider's page. The user may have to
 * look for a code there.
 */
const AT_PROVIDER_MS = 10 * 60_000;

/**
 * What the device stores about a session. Several organisations may share a host, so each entry
 * belongs to one server. By default that's the server configured at the time of the call.
 * Operations take effect in the order of their calls.
 */
@Injectable({ providedIn: 'root' })
export class SessionStore {
  readonly #storage = inject(DeviceStorage);
  readonly #config = inject(ConfigService);
  #last: Promise<unknown> = Promise.resolve();

  server(): string {
    return untracked(() => this.#config.getConfigValue('server')) ?? '';
  }

  keyOf(entry: SessionEntry, server = this.server()): StorageKey {
    return `${entry}@${server}`;
  }

  get(entry: SessionEntry, server = this.server()): Promise<string | undefined> {
    return this.#inTurn(entry, server, (key) => this.#storage.get(key));
  }

  set(entry: SessionEntry, value: string, server = this.server()): Promise<void> {
    return this.#inTurn(entry, server, (key) => this.#storage.set(key, value));
  }

  setUnlessStored(entry: SessionEntry, value: string): Promise<void> {
    return this.#inTurn(entry, this.server(), async (key) => {
      if (!(await this.#storage.get(key))) await this.#storage.set(key, value);
    });
  }

  remove(entry: SessionEntry, server = this.server()): Promise<void> {
    return this.#inTurn(entry, server, (key) => this.#storage.remove(key));
  }

  async token(): Promise<string | undefined> {
    return (await Promise.all(TOKENS.map((entry) => this.get(entry)))).find(Boolean);
  }

  /**
   * Whether the device remembers a signed-in user, or one who may be returning from an identity
   * provider's page. Only the server knows whether their session is still open.
   */
  async endedSignedIn(server?: string): Promise<boolean> {
    const entry = async () =>
      (await this.get('user', server))?.trim() ||
      (await this.token()) ||
      // Only in a browser: the phone app gets its session later, by a link from that page.
      (!this.#config.isAppMobile() && this.get('atProvider', server));
    return entry().then(Boolean, () => false);
  }

  /**
   * Call this when the server has ended the session. Replaces the user's id with a space. Removing
   * it would sign out other tabs, which may have a newer session.
   */
  async end(): Promise<void> {
    // If the user had left for an identity provider's page, they're back without a session. In the
    // phone app, the link with their session may still come.
    if (!this.#config.isAppMobile()) void this.remove('atProvider');
    await this.#inTurn('user', this.server(), async (key) => {
      if (await this.#storage.get(key)) await this.#storage.set(key, ' ');
    });
  }

  /** Call this when the user leaves for an identity provider's page: they may return signed in. */
  expectReturn(): Promise<void> {
    return this.set('atProvider', String(Date.now()));
  }

  /**
   * Whether the user may be returning from an identity provider's page. The call also removes the
   * entry that says so.
   */
  async takeReturn(): Promise<boolean> {
    const [since] = await Promise.all([this.get('atProvider'), this.remove('atProvider')]);
    return Math.abs(Date.now() - Number(since)) < AT_PROVIDER_MS;
  }

  async removeTokens(): Promise<void> {
    await Promise.all(TOKENS.map((entry) => this.remove(entry)));
  }

  #inTurn<T>(entry: SessionEntry, server: string, work: (key: StorageKey) => Promise<T>) {
    const key = this.keyOf(entry, server);
    const result = this.#last.then(async () => {
      if (server) await this.#moveOldToken(entry, key);
      return work(key);
    });
    this.#last = result.catch(() => {});
    return result;
  }

  /** Moves a token to `key`, if an earlier version has stored it without its server. */
  async #moveOldToken(entry: SessionEntry, key: StorageKey): Promise<void> {
    const token = await this.#storage.get(entry);
    if (!token) return;
    await this.#storage.set(key, token);
    await this.#storage.remove(entry);
  }
}
