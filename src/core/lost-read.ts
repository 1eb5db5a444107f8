import { DestroyRef, inject, Injectable, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { filter, merge } from 'rxjs';
import { HTTP_FAILURE, type ApiResponse } from './http/api-response';
import { returnsToPage } from './returns-to-page';
import { UserSession } from './user-session';

/**
 * Reads that got no usable reply, each with the function that repeats it. They're repeated only
 * when the user navigates or returns to the page, so that no client keeps calling a server that is
 * down.
 */
@Injectable({ providedIn: 'root' })
class LostReads extends Map<object, () => unknown> {
  constructor() {
    super();
    const userSession = inject(UserSession);
    const navigations = inject(Router).events.pipe(filter((it) => it instanceof NavigationStart));
    merge(navigations, returnsToPage())
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        const reads = [...this.values()];
        this.clear();
        for (const read of reads) read();
      });
    // After a sign-out the server would refuse these reads. The next sign-in reads everything anew.
    inject(DestroyRef).onDestroy(
      userSession.atEnd(() => untracked(userSession.current).userId < 0 && this.clear()),
    );
  }
}

/**
 * For data that is read once and used on every screen. Call the returned function after each read,
 * with `true` if the read was lost: `again` then runs at the next navigation, or when the user
 * returns to the page. Needs an injection context.
 */
export function injectLostRead(again: () => unknown): (isLost: boolean) => void {
  const reads = inject(LostReads);
  const owner = {};
  inject(DestroyRef).onDestroy(() => reads.delete(owner));
  return (isLost) => void (isLost ? reads.set(owner, again) : reads.delete(owner));
}

/**
 * Whether the same request may succeed later: no reply came, an unreadable one, or an HTTP status
 * from 500 on. False after any refusal, even a temporary one: see `isFinalNo`.
 */
export function isWorthRetrying({ status, httpStatus = 0, outdated }: ApiResponse): boolean {
  return status <= HTTP_FAILURE && !outdated && (httpStatus < 400 || httpStatus >= 500);
}

/**
 * HTTP statuses of a lost session, a timeout and a busy server. The server may still accept the
 * request later.
 */
const PASSING = [401, 408, 429];

/** Whether the server has refused the request, and would refuse it again. */
export function isFinalNo(reply: ApiResponse): boolean {
  const isPassing = reply.id === 401 || PASSING.includes(reply.httpStatus ?? 0);
  return reply.status <= 0 && !isPassing && !isWorthRetrying(reply);
}
