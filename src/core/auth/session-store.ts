import { inject, Injectable, untracked } from '@angular/core';
import { DeviceStorage, type SessionEntry, type StorageKey } from '@device/device-storage';
import { ConfigService } from '../config/config-service';

const TOKENS = ['jwt', 'cookie'] as const;
/** How long somebody may stay at a provider's page, perhaps in search of a code. */
const AT_PROVIDER_MS = 10 * 60_000;

/**
 * What the device keeps of a session. Each entry belongs to the server that was configured when it
 * was asked for, since organisations may share a host. Operations take effect in that order too.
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
   * Nobody signed out after the last sign-in, or somebody comes back to this page from a provider's. Only the
   * server knows whether their session lives.
   */
  async endedSignedIn(server?: string): Promise<boolean> {
    const entry = async () =>
      (await this.get('user', server))?.trim() ||
      (await this.token()) ||
      // To a phone a link brings the session.
      (!this.#config.isAppMobile() && this.get('atProvider', server));
    return entry().then(Boolean, () => false);
  }

  /**
   * The server has ended the session. Other tabs ignore the blank that this stores: they may have a
   * newer session.
   */
  async end(): Promise<void> {
    // Whoever had left for a provider's page is back without a session. A phone may still get a link.
    if (!this.#config.isAppMobile()) void this.remove('atProvider');
    await this.#inTurn('user', this.server(), async (key) => {
      if (await this.#storage.get(key)) await this.#storage.set(key, ' ');
    });
  }

  /** Somebody leaves for a provider's page, and may come back signed in. */
  expectReturn(): Promise<void> {
    return this.set('atProvider', String(Date.now()));
  }

  /** Whether somebody may come back from a provider's page now. That holds for one return alone. */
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
      if (server) await this.#adopt(entry, key);
      return work(key);
    });
    this.#last = result.catch(() => {});
    return result;
  }

  /** Earlier versions stored a token without its server. It becomes the configured one's. */
  async #adopt(entry: SessionEntry, key: StorageKey): Promise<void> {
    const token = await this.#storage.get(entry);
    if (!token) return;
    await this.#storage.set(key, token);
    await this.#storage.remove(entry);
  }
}
