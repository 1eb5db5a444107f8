import { Injectable } from '@angular/core';
import { isNative } from './platform';

/** Calls back when the app is opened by its own URL scheme. Any link can do that: trust no URL. */
@Injectable({
  providedIn: 'root',
  useFactory: () => (isNative() ? new PhoneCallback() : new BrowserCallback()),
})
export abstract class OpenUrlCallback {
  /** There is one callback: setting it replaces the one before. */
  abstract callback?: (url: string) => void;
}

/** Browsers have no URL scheme for the app: a window that this page opened posts `{ openUrl }`. */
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
    // The phone passes the URL that started the app to the first listener, so don't listen before
    // there is a callback.
    if (!this.#callback) {
      void import('@capacitor/app').then(({ App }) =>
        App.addListener('appUrlOpen', ({ url }) => this.#callback?.(url)),
      );
    }
    this.#callback = callback;
  }
}
