import { Injectable } from '@angular/core';
import { hasPlugin, isNative } from './platform';

/**
 * `user` is the login id of who is signed in, by which the browser's other tabs notice a change.
 * `switch` holds that id and the time while the server is changing the user's identity.
 * `atProvider` is the time when somebody left for a provider's page.
 */
export type SessionEntry = 'jwt' | 'cookie' | 'user' | 'signOutOwed' | 'switch' | 'atProvider';
/** What follows the "@" is a server's address. */
export type StorageKey = 'server' | SessionEntry | `${SessionEntry}@${string}`;

/** The few entries that outlive a restart. Operations take effect in the order they were asked. */
@Injectable({
  providedIn: 'root',
  useFactory: () => (isNative() ? new PhoneStorage() : new BrowserStorage()),
})
export abstract class DeviceStorage {
  abstract get(key: StorageKey): Promise<string | undefined>;
  abstract set(key: StorageKey, value: string): Promise<void>;
  abstract remove(key: StorageKey): Promise<void>;
}

class BrowserStorage implements DeviceStorage {
  async get(key: StorageKey) {
    return storageOf(key).getItem(key) ?? undefined;
  }

  async set(key: StorageKey, value: string) {
    const storage = storageOf(key);
    // A browser tells its other tabs only of a value that differs. They must also hear when the
    // same person signs in again, so the value differs for a moment, by a blank at its end.
    if (storage.getItem(key) === value) storage.setItem(key, `${value} `);
    storage.setItem(key, value);
  }

  async remove(key: StorageKey) {
    storageOf(key).removeItem(key);
  }
}

class UntilReload extends Map<string, string> {
  readonly getItem = this.get;
  readonly setItem = this.set;
  readonly removeItem = this.delete;
}

/** Serves where the browser blocks a site's data. */
const untilReload = new UntilReload();

function storageOf(key: StorageKey): Storage | UntilReload {
  try {
    // Whoever has left for a provider's page comes back on the same tab.
    return key.startsWith('atProvider') ? sessionStorage : localStorage;
  } catch {
    return untilReload;
  }
}

const SECRET = /^(jwt|cookie)\b/;
/** What the plain storage holds in a secret's place. */
const IN_VAULT = 'vault';

/** Without its native half the package would call itself for ever, and the page freeze. */
function openVault() {
  if (hasPlugin('SecureStorage')) return import('@aparajita/capacitor-secure-storage');
  console.error('No plugin "SecureStorage": run `npm run sync`, and build the app again.');
  const fail = () => Promise.reject(new Error('No SecureStorage'));
  return { SecureStorage: { getItem: fail, setItem: fail, removeItem: fail } };
}

/** Secrets lie in the phone's Keychain or Keystore, everything else in its plain storage. */
class PhoneStorage implements DeviceStorage {
  readonly #plain = import('@capacitor/preferences');
  readonly #vault = openVault();
  /** Each request asks for the token, and a vault is slow. */
  readonly #secrets = new Map<StorageKey, string | undefined>();

  async get(key: StorageKey) {
    if (!SECRET.test(key)) return this.#read(key);
    if (!this.#secrets.has(key)) this.#secrets.set(key, await this.#readSecret(key));
    return this.#secrets.get(key);
  }

  async set(key: StorageKey, value: string) {
    if (!SECRET.test(key)) return this.#write(key, value);
    this.#secrets.set(key, value);
    const { SecureStorage } = await this.#vault;
    // Where the vault fails, the secret lasts until the app ends, and is not stored in the clear.
    await SecureStorage.setItem(key, value).then(
      () => this.#write(key, IN_VAULT),
      () => this.#forget(key),
    );
  }

  async remove(key: StorageKey) {
    await this.#forget(key);
    if (!SECRET.test(key)) return;
    this.#secrets.set(key, undefined);
    const { SecureStorage } = await this.#vault;
    await SecureStorage.removeItem(key).catch(() => {});
  }

  async #readSecret(key: StorageKey) {
    const held = await this.#read(key);
    // A Keychain outlives an app that was removed: what it holds then is another installation's.
    if (!held) return undefined;
    if (held === IN_VAULT) {
      const { SecureStorage } = await this.#vault;
      return (await SecureStorage.getItem(key).catch(() => null)) ?? undefined;
    }
    // Earlier versions kept secrets in the plain storage.
    await this.set(key, held);
    return held;
  }

  async #read(key: StorageKey) {
    return (await (await this.#plain).Preferences.get({ key })).value ?? undefined;
  }

  async #write(key: StorageKey, value: string) {
    await (await this.#plain).Preferences.set({ key, value });
  }

  async #forget(key: StorageKey) {
    await (await this.#plain).Preferences.remove({ key });
  }
}
