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

/** No answer at all, or a gateway's word that the server behind it gave none. */
export const UNANSWERED = [0, 502, 503, 504];

/** How long a lost read waits before it is asked for again, once for each entry. */
export const PAUSES_MS = new InjectionToken('PAUSES_MS', { factory: () => [500, 1500] });

/**
 * Gives the operator that asks again for what got no answer, as while a server restarts. For reads
 * only: a write may have arrived. Place it before a time limit, which then holds for all tries. Needs
 * the injection context.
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
