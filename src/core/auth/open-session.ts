import { HttpClient } from '@angular/common/http';
import { inject } from '@angular/core';
import { catchError, firstValueFrom, map, of, timeout } from 'rxjs';
import { ConfigService } from '../config/config-service';
import type { ApiResponse } from '../http/api-response';
import { HttpApiService } from '../http/http-api-service';
import { signedInBy } from './auth-user';

/**
 * The time limit of the session check below. Also the first pause before `injectSessionCheck` asks
 * again if the server hasn't said who is signed in.
 */
export const SILENCE_MS = 5000;

/**
 * Checks who is signed in. Doesn't send this through `HttpApiService`, which would show a failure,
 * and signal a lost session. Call this in an injection context.
 */
export function injectOpenSession() {
  const api = inject(HttpApiService);
  const http = inject(HttpClient);
  const config = inject(ConfigService);

  const address = () => api.addressOf(config.restPath('auth/{client}/{source}/login'));

  const ask = (address: string): Promise<ApiResponse> =>
    firstValueFrom(
      http.get(address).pipe(
        timeout(SILENCE_MS),
        map((reply) => api.handleResponse(reply)),
        catchError((failure) => of(api.handleError(failure))),
      ),
    );

  return { address, ask, user: async () => signedInBy(await ask(address())) };
}
