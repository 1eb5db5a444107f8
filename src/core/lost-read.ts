import { DestroyRef, inject, Injectable, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { filter, merge } from 'rxjs';
import { HTTP_FAILURE, type ApiResponse } from './http/api-response';
import { returnsToPage } from './returns-to-page';
import { Visit } from './visit';

/**
 * The reads that were lost, each with the way to make it again. Only the user's own steps start
 * that, the next navigation or the return to the page, so that nobody keeps asking a server that is
 * down.
 */
@Injectable({ providedIn: 'root' })
class LostReads extends Map<object, () => unknown> {
  constructor() {
    super();
    const visit = inject(Visit);
    const navigations = inject(Router).events.pipe(filter((it) => it instanceof NavigationStart));
    merge(navigations, returnsToPage())
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        const reads = [...this.values()];
        this.clear();
        for (const read of reads) read();
      });
    // After a sign-out each of these would meet a lost session. The next visit reads all anew.
    inject(DestroyRef).onDestroy(
      visit.atEnd(() => untracked(visit.current).userId < 0 && this.clear()),
    );
  }
}

/**
 * For what is read once and used on every screen. Gives the function that hears after each read
 * whether it was lost; `again` then runs at the next navigation. Call it in an injection context.
 */
export function injectLostRead(again: () => unknown): (isLost: boolean) => void {
  const reads = inject(LostReads);
  const owner = {};
  inject(DestroyRef).onDestroy(() => reads.delete(owner));
  return (isLost) => void (isLost ? reads.set(owner, again) : reads.delete(owner));
}

/** No answer, or nonsense: another time may do better. What a server says itself it would only repeat. */
export function mayComeBack({ status, httpStatus = 0, outdated }: ApiResponse): boolean {
  return status <= HTTP_FAILURE && !outdated && (httpStatus < 400 || httpStatus >= 500);
}

/**
 * HTTP statuses of a lost session, a timeout and a busy server. None of them says that what was
 * asked for doesn't exist.
 */
const PASSING = [401, 408, 429];

/**
 * The server has refused the question itself, and would again: what was asked for doesn't exist.
 */
export function isFinalNo(reply: ApiResponse): boolean {
  const isPassing = reply.id === 401 || PASSING.includes(reply.httpStatus ?? 0);
  return reply.status <= 0 && !isPassing && !mayComeBack(reply);
}
