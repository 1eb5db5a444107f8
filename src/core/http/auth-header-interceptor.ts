import { HttpContextToken, type HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { defer, switchMap } from 'rxjs';
import { DeviceStorage } from '@device/device-storage';

/** Marks a request to an address that nobody vouches for yet: it must not get the session token. */
export const WITHOUT_TOKEN = new HttpContextToken(() => false);

/** Puts credentials and the stored session token on every request. */
export const AuthHeaderInterceptor: HttpInterceptorFn = (request, next) => {
  const storage = inject(DeviceStorage);
  const readToken = async () =>
    request.context.get(WITHOUT_TOKEN)
      ? undefined
      : (await storage.get('jwt')) || storage.get('cookie');

  return defer(readToken).pipe(
    switchMap((token) =>
      next(
        request.clone({ withCredentials: true, setHeaders: token ? { Authorization: token } : {} }),
      ),
    ),
  );
};
