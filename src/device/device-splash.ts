import { Injectable } from '@angular/core';
import { isNative } from './platform';

/** The picture that covers the app while it starts. A browser has none. */
@Injectable({
  providedIn: 'root',
  useFactory: (): DeviceSplash => (isNative() ? new PhoneSplash() : { hide() {} }),
})
export abstract class DeviceSplash {
  abstract hide(): void;
}

class PhoneSplash implements DeviceSplash {
  hide() {
    import('@capacitor/splash-screen')
      .then(({ SplashScreen }) => SplashScreen.hide())
      // A failure does no harm: the splash screen also hides by itself.
      .catch(() => {});
  }
}
