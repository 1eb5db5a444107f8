import { Injectable } from '@angular/core';
import {
  catchError,
  concat,
  defer,
  distinctUntilChanged,
  EMPTY,
  fromEvent,
  map,
  merge,
  Observable,
  startWith,
  switchMap,
} from 'rxjs';
import { isNative } from './platform';

@Injectable({
  providedIn: 'root',
  useFactory: () => (isNative() ? new PhoneNetwork() : new BrowserNetwork()),
})
export abstract class DeviceNetwork {
  /** Whether the device is connected: now, and after each change. */
  abstract readonly connected: Observable<boolean>;
}

class BrowserNetwork implements DeviceNetwork {
  readonly connected = merge(fromEvent(window, 'online'), fromEvent(window, 'offline')).pipe(
    map((event) => event.type === 'online'),
    // The page has just loaded over the network, so start with `true`, whatever `navigator.onLine`
    // says. For a later subscriber this can be wrong: it gets `true` first, even while offline.
    startWith(true),
  );
}

class PhoneNetwork implements DeviceNetwork {
  readonly connected = defer(() => import('@capacitor/network')).pipe(
    switchMap(({ Network }) =>
      // A start without network raises no event, so ask first.
      concat(
        Network.getStatus(),
        new Observable<{ connected: boolean }>((changes) => {
          const listener = Network.addListener('networkStatusChange', (now) => changes.next(now));
          return () => listener.then((handle) => handle.remove());
        }),
      ),
    ),
    map((status) => status.connected),
    // A change from wifi to mobile data is an event too.
    distinctUntilChanged(),
    catchError(() => EMPTY),
  );
}
