import {
  HttpErrorResponse,
  HttpEventType,
  HttpResponse,
  type HttpClient,
  type HttpEvent,
} from '@angular/common/http';
import {
  filter,
  map,
  throwError,
  timeout,
  type MonoTypeOperatorFunction,
  type Observable,
} from 'rxjs';
import type { RequestOptions } from './api-response';

/** For requests of the start-up and the sign-in. A read that fails after this time isn't retried. */
export const SHORT_LIMIT_MS = 20_000;
/** For what a screen reads: as long as most gateways wait for a slow query. */
const SCREEN_LIMIT_MS = 60_000;
/** For writes, files and heavy reads. */
const LONG_LIMIT_MS = 120_000;

/**
 * Sends a request. After its time limit it fails as if the server were unreachable. Each piece of a
 * file that is sent or received restarts the limit, but a retry doesn't.
 */
export function sendInTime(
  http: HttpClient,
  method: string,
  address: string,
  body: unknown,
  { write, heavy, observe, ...options }: RequestOptions,
  askAgain: MonoTypeOperatorFunction<HttpEvent<unknown>>,
): Observable<unknown> {
  const movesFile =
    options.responseType === 'blob' || options.responseType === 'arraybuffer' || holdsFile(body);
  const isLong = write || heavy || movesFile;
  const events: Observable<HttpEvent<unknown>> = http.request(method, address, {
    ...options,
    body,
    observe: 'events',
    reportProgress: movesFile,
  });
  return events.pipe(
    filter((event) => event.type !== HttpEventType.Sent),
    askAgain,
    timeout({
      each: isLong ? LONG_LIMIT_MS : heavy === false ? SHORT_LIMIT_MS : SCREEN_LIMIT_MS,
      with: () => throwError(() => new HttpErrorResponse({ status: 0, url: address })),
    }),
    filter((event) => event instanceof HttpResponse),
    map((response) => (observe === 'response' ? response : response.body)),
  );
}

function holdsFile(body: unknown): boolean {
  const parts = body instanceof FormData ? [...body.values()] : [body];
  return parts.some((part) => part instanceof Blob);
}
