import { Injectable } from '@angular/core';
import { isNative } from './platform';

/** `user` is the login id of who is signed in, by which the browser's other tabs notice a change. */
export type SessionEntry = 'jwt' | 'cookie' | 'user' | 'signOutOwed';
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
    return localStorage.getItem(key) ?? undefined;
  }

  async set(key: StorageKey, value: string) {
    localStorage.setItem(key, value);
  }

  async remove(key: StorageKey) {
    localStorage.removeItem(key);
  }
}

class PhoneStorage implements DeviceStorage {
  readonly #plugin = import('@capacitor/preferences');

  async get(key: StorageKey) {
    return (await (await this.#plugin).Preferences.get({ key })).value ?? undefined;
  }

  async set(key: StorageKey, value: string) {
    await (await this.#plugin).Preferences.set({ key, value });
  }

  async remove(key: StorageKey) {
    await (await this.#plugin).Preferences.remove({ key });
  }
}
