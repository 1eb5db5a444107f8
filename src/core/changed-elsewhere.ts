import { DestroyRef, inject, Injectable } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { GuardsCheckEnd, Router } from '@angular/router';
import {
  BehaviorSubject,
  concat,
  debounceTime,
  defer,
  EMPTY,
  filter,
  finalize,
  ignoreElements,
  map,
  merge,
  mergeMap,
  Observable,
  of,
  reduce,
  repeat,
  share,
  skip,
  Subject,
  switchMap,
  take,
  takeUntil,
  takeWhile,
  tap,
  timer,
  type Subscription,
} from 'rxjs';
import { DeviceNetwork } from '@device/device-network';
import { AuthService } from './auth/auth-service';
import { DelayedClicks } from './delayed-clicks';
import { isRefusal, type ApiResponse } from './http/api-response';
import { UNANSWERED } from './http/ask-again';
import { HttpApiService } from './http/http-api-service';
import { returnsLate } from './returns-late';

/** The pause before the first retry. Each later pause is twice as long. */
const AGAIN_MS = 2000;
/** If a screen has had no read under way for this long, it has finished reading again. */
const NEXT_READ_MS = 100;

interface Shown {
  text: string;
  ask: Observable<ApiResponse>;
}

/** What a reply says about the data on the screen. The highest of several verdicts counts. */
enum Verdict {
  Holds,
  Failed,
  Unanswered,
  NoSession,
  Changed,
}

const CERTAIN = [Verdict.Holds, Verdict.Changed];

/**
 * When the user returns after some minutes, checks on the server whether the screen's data is still
 * up to date: it may have changed on another device, or by somebody else's decision. The screen
 * reads again only if it has changed.
 */
@Injectable({ providedIn: 'root' })
export class ChangedElsewhere {
  readonly #dialogs = inject(MatDialog);
  readonly #http = inject(HttpApiService);
  readonly #clicks = inject(DelayedClicks);
  readonly #router = inject(Router);
  /** Emits when a retry may succeed now, so that it doesn't wait for the pause. */
  readonly #retryCues = merge(
    inject(DeviceNetwork).connected.pipe(skip(1), filter(Boolean)),
    inject(AuthService).holdEnded,
    this.#clicks.held,
  );
  // Emits when another screen opens, which ends the check. A click on the open screen's own menu
  // entry doesn't count.
  readonly #nextScreen = this.#router.events.pipe(
    filter((event) => event instanceof GuardsCheckEnd && event.shouldActivate),
    filter((event) => pathOf((event as GuardsCheckEnd).url) !== pathOf(this.#router.url)),
  );
  /**
   * The parts of the screen that can read again. The key contains what the part has read, by URL.
   * The value is the only procedure to follow, or `undefined` to follow all.
   */
  readonly #parts = new Map<Map<string, Shown>, string | undefined>();
  readonly #underWay = new BehaviorSubject(0);

  readonly #serverBack = new Subject<true>();
  /** Emits when the check succeeds after it first failed, for example without a connection. */
  readonly serverBack = this.#serverBack.asObservable();
  /** Emits when data on the screen has changed on the server. */
  readonly found = returnsLate().pipe(
    switchMap(() => this.#ask()),
    share(),
  );

  constructor() {
    this.#http.followRead = (answer, path, params, options) => {
      const parts = [...this.#parts].flatMap(([part, only = path]) => (only === path ? part : []));
      // All screens share the start-up reads (`heavy: false`), such as views: don't follow them.
      if (!parts.length || options?.heavy === false) return answer;
      const address = path + this.#http.toUrlParams(params);
      const isOverScreen = this.#dialogs.openDialogs.length > 0;
      return defer(() => {
        this.#underWay.next(this.#underWay.value + 1);
        return answer.pipe(
          tap((reply) => {
            // A downloaded file isn't shown on the screen, so there's nothing to compare later.
            const isShown = isAnswer(reply) && !(reply.message[0] instanceof Blob);
            const shown = { text: textOf(reply), ask: this.#askSilently(answer) };
            for (const part of parts) {
              // Keep the old reply if a dialog reads the same: the screen behind may still show it.
              if (isOverScreen && part.has(address)) continue;
              if (isShown) part.set(address, shown);
              else part.delete(address);
            }
          }),
          finalize(() => this.#underWay.next(this.#underWay.value - 1)),
        );
      });
    };
  }

  /**
   * Remembers what is read from the server while a part of the screen is open, so that `found` can
   * report changes. With `only`, remembers only the replies of that procedure. Returns a function
   * that forgets them. Call `follow` in the injection context of that part.
   */
  follow(only?: string): () => void {
    const part = new Map<string, Shown>();
    this.#parts.set(part, only);
    inject(DestroyRef).onDestroy(() => this.#parts.delete(part));
    return () => part.clear();
  }

  #ask(): Observable<true> {
    return defer(() => {
      this.#clicks.hold();
      // Several parts may follow the same read: ask only once.
      return new Set([...this.#parts.keys()].flatMap((part) => [...part.values()]));
    }).pipe(
      mergeMap((shown) => shown.ask.pipe(map((reply) => judge(shown, reply)))),
      takeWhile((verdict) => verdict !== Verdict.Changed, true),
      reduce((worst, verdict) => Math.max(worst, verdict), Verdict.Holds),
      tap((verdict) => {
        // While the server doesn't reply, a click keeps waiting.
        if (verdict === Verdict.Changed) this.#clicks.drop();
        else if (verdict !== Verdict.Unanswered) this.#clicks.letGo(verdict <= Verdict.Failed);
      }),
      repeat({ delay: (count) => merge(this.#retryCues, timer(AGAIN_MS * 2 ** (count - 1))) }),
      takeWhile((verdict) => !CERTAIN.includes(verdict), true),
      switchMap((verdict, round) => {
        if (round && CERTAIN.includes(verdict)) this.#serverBack.next(true);
        return verdict === Verdict.Changed ? this.#untilRead() : EMPTY;
      }),
      takeUntil(this.#nextScreen),
      finalize(() => this.#clicks.letGo(false)),
    );
  }

  /** Until the screen has read again it shows old data, so clicks on it are dropped. */
  #untilRead(): Observable<true> {
    this.#clicks.hold();
    const isRead = this.#underWay.pipe(
      debounceTime(NEXT_READ_MS),
      filter((count) => !count),
      take(1),
      tap(() => this.#clicks.drop()),
      ignoreElements(),
    );
    return concat(of(true as const), isRead);
  }

  /** Repeats a request without showing a failure. */
  #askSilently<T>(answer: Observable<T>): Observable<T> {
    return new Observable((observer) => {
      let asking!: Subscription;
      this.#http.askAhead(Promise.resolve(false), () => (asking = answer.subscribe(observer)));
      return asking;
    });
  }
}

const pathOf = (url: string) => url.split('?')[0];
const textOf = ({ message }: ApiResponse) => JSON.stringify(message);
/** A refusal counts too, since it may mean an empty list. */
const isAnswer = (reply: ApiResponse) => reply.status > 0 || isRefusal(reply);

function judge(shown: Shown, reply: ApiResponse): Verdict {
  if (reply.outdated) return Verdict.Holds;
  if (reply.id === 401) return Verdict.NoSession;
  if (!isAnswer(reply)) {
    return UNANSWERED.includes(reply.httpStatus!) ? Verdict.Unanswered : Verdict.Failed;
  }
  const former = shown.text;
  shown.text = textOf(reply);
  return shown.text === former ? Verdict.Holds : Verdict.Changed;
}
