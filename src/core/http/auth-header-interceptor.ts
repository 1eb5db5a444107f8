import type { HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { defer, switchMap } from 'rxjs';
import { SessionStore } from '../auth/session-store';
import { WITHOUT_TOKEN } from './without-token';

/**
 * Adds cookies to every request, and the configured server's session token unless `WITHOUT_TOKEN`
 * is set.
 */
export const AuthHeaderInterceptor: HttpInterceptorFn = (request, next) => {
  const store = inject(SessionStore);
  const readToken = async () => (request.context.get(WITHOUT_TOKEN) ? undefined : store.token());

  return defer(readToken).pipe(
    switchMap((token) =>
      next(
        request.clone({ withCredentials: true, setHeaders: token ? { Authorization: token } : {} }),
      ),
    ),
  );
};
