import { Injectable } from '@angular/core';
import { isNative } from './platform';

/** Does nothing in a browser, or in an app built without the two Firebase plugins. Never fails. */
@Injectable({
  providedIn: 'root',
  useFactory: (): DeviceAnalytics =>
    isNative() ? new PhoneAnalytics() : { requestMessagingToken() {}, logEvent() {} },
})
export abstract class DeviceAnalytics {
  abstract requestMessagingToken(): void;
  abstract logEvent(name: string, params: Record<string, unknown>): void;
}

type NativePlugin = Record<string, (options?: object) => Promise<unknown>>;

/**
 * Calls the plugins by name, as they may not be installed: they need a Firebase project file, so
 * each deployment adds them itself.
 */
class PhoneAnalytics implements DeviceAnalytics {
  readonly #plugins: Record<string, NativePlugin> = {};

  requestMessagingToken() {
    this.#call('FirebaseMessaging', 'getToken');
  }

  logEvent(name: string, params: Record<string, unknown>) {
    this.#call('FirebaseAnalytics', 'logEvent', { name, params });
  }

  #call(plugin: string, method: string, options?: object): void {
    import('@capacitor/core')
      .then(({ registerPlugin }) =>
        (this.#plugins[plugin] ??= registerPlugin<NativePlugin>(plugin))[method](options),
      )
      .catch(() => {});
  }
}
