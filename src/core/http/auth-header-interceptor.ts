import type { HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { defer, switchMap } from 'rxjs';
import { SessionStore } from '../auth/session-store';
import { WITHOUT_TOKEN } from './without-token';

/** Puts credentials and the configured server's session token on every request. */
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
