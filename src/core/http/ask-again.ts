import { HttpErrorResponse } from '@angular/common/http';
import { inject, InjectionToken } from '@angular/core';
import {
  defer,
  of,
  retry,
  switchMap,
  throwError,
  timer,
  type MonoTypeOperatorFunction,
} from 'rxjs';
import { SHORT_LIMIT_MS } from './time-limit';

/** HTTP statuses of a request without reply: no connection, or a gateway that got no reply. */
export const UNANSWERED = [0, 502, 503, 504];

/** The pauses before each retry of a lost read. There is one retry for each entry. */
export const PAUSES_MS = new InjectionToken('PAUSES_MS', { factory: () => [500, 1500] });

/**
 * Returns an operator that repeats a request without reply, for example while a server restarts.
 * For reads only, as a write may have arrived. Place it before a time limit, which then covers all
 * tries together. Call this in an injection context.
 */
export function injectAskAgain(): <T>(hasGone?: () => boolean) => MonoTypeOperatorFunction<T> {
  const pauses = inject(PAUSES_MS);
  return (hasGone = () => false) =>
    (request) =>
      defer(() => {
        const start = Date.now();
        const delay = (failure: unknown, count: number) => {
          const isLost =
            failure instanceof HttpErrorResponse && UNANSWERED.includes(failure.status);
          // A gateway that gave up after long waiting would do so again.
          if (!isLost || Date.now() - start >= SHORT_LIMIT_MS) return throwError(() => failure);
          return timer(pauses[count - 1]).pipe(
            switchMap((pause) => (hasGone() ? throwError(() => failure) : of(pause))),
          );
        };
        return request.pipe(retry({ count: pauses.length, delay }));
      });
}
