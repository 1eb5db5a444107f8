import { Injectable } from '@angular/core';
import { isNative } from './platform';

/** Silent in a browser, in a shell that was built without the two plugins, and when they fail. */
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

/** Calls the plugins by name: they need a project file of the deployment, which installs them. */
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
