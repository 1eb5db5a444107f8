import { Injectable } from '@angular/core';
import { isNative } from './platform';

/** Hears when the app is opened through its own address scheme. Anyone can do that: trust no call. */
@Injectable({
  providedIn: 'root',
  useFactory: () => (isNative() ? new PhoneCallback() : new BrowserCallback()),
})
export abstract class OpenUrlCallback {
  /** There is one callback: setting it replaces the one before. */
  abstract callback?: (url: string) => void;
}

/** A browser has no such scheme: a window that this page opened posts `{ openUrl }` instead. */
class BrowserCallback implements OpenUrlCallback {
  callback?: (url: string) => void;

  constructor() {
    window.addEventListener('message', ({ data, source }) => {
      const isOurs = source === window || (source as Window | null)?.opener === window;
      if (isOurs && typeof data?.openUrl === 'string') this.callback?.(data.openUrl);
    });
  }
}

class PhoneCallback implements OpenUrlCallback {
  #callback?: (url: string) => void;

  set callback(callback: (url: string) => void) {
    // The phone keeps the address that has started the app for the first listener.
    if (!this.#callback) {
      void import('@capacitor/app').then(({ App }) =>
        App.addListener('appUrlOpen', ({ url }) => this.#callback?.(url)),
      );
    }
    this.#callback = callback;
  }
}
