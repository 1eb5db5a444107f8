import { Injectable } from '@angular/core';
import { hasPlugin, isNative } from './platform';

/**
 * - `user`: the signed-in user's `userId`. The browser's other tabs notice when it changes.
 * - `switch`: the `userId` and the time, while the server switches the user to another identity.
 * - `atProvider`: the time when the user left for an identity provider's page.
 */
export type SessionEntry = 'jwt' | 'cookie' | 'user' | 'signOutOwed' | 'switch' | 'atProvider';
/** What follows the "@" is a server's address. */
export type StorageKey = 'server' | SessionEntry | `${SessionEntry}@${string}`;

/**
 * The few values that the device keeps between restarts. For session entries use `SessionStore`:
 * on a phone, two operations on a token must not run at the same time.
 */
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
    // A browser notifies its other tabs only if a value changes. They must also notice when the
    // same person signs in again, so a trailing space changes the value for a moment.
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

/** Replaces the browser's storage if the browser blocks site data. */
const untilReload = new UntilReload();

function storageOf(key: StorageKey): Storage | UntilReload {
  try {
    // Per tab, since the user returns from an identity provider's page to the tab that they left.
    return key.startsWith('atProvider') ? sessionStorage : localStorage;
  } catch {
    return untilReload;
  }
}

const SECRET = /^(jwt|cookie)\b/;
/** What the plain storage contains in place of a secret that is in the vault. */
const IN_VAULT = 'vault';

/** Without its native plugin, the package would call itself endlessly and freeze the page. */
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
  /**
   * The secrets that have been read or set. Kept, since each request needs the token, and the vault
   * is slow.
   */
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
    // If the vault fails, the secret stays in memory until the app ends: don't store it
    // unencrypted.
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
    // An iPhone's Keychain survives the removal of the app. So without an entry in the plain
    // storage, a secret in the vault is from an earlier installation.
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
