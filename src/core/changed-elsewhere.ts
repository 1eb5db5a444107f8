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
import { HeldPresses } from './held-presses';
import { isRefusal, type ApiResponse } from './http/api-response';
import { UNANSWERED } from './http/ask-again';
import { HttpApiService } from './http/http-api-service';
import { returnsLate } from './returns-late';

/** The pause before the first new try. Each later one is twice as long. */
const AGAIN_MS = 2000;
/** By then a screen has begun to read again, or has gone on to its next read. */
const NEXT_READ_MS = 100;

interface Shown {
  text: string;
  ask: Observable<ApiResponse>;
}

/** What an answer says of what shows. Of several answers the highest counts. */
enum Verdict {
  Holds,
  Failed,
  Unanswered,
  NoSession,
  Changed,
}

const CERTAIN = [Verdict.Holds, Verdict.Changed];

/**
 * Asks the server, for whoever comes back after some minutes, whether what the screen shows still holds:
 * they may have changed it on another device, or somebody else may have decided on it. Mostly it does, and
 * nothing moves.
 */
@Injectable({ providedIn: 'root' })
export class ChangedElsewhere {
  readonly #dialogs = inject(MatDialog);
  readonly #http = inject(HttpApiService);
  readonly #presses = inject(HeldPresses);
  readonly #router = inject(Router);
  /** What makes another try worth while at once. */
  readonly #hopes = merge(
    inject(DeviceNetwork).connected.pipe(skip(1), filter(Boolean)),
    inject(AuthService).holdEnded,
    this.#presses.held,
  );
  // The open screen's own entry in the menu need not make it read again.
  readonly #nextScreen = this.#router.events.pipe(
    filter((event) => event instanceof GuardsCheckEnd && event.shouldActivate),
    filter((event) => pathOf((event as GuardsCheckEnd).url) !== pathOf(this.#router.url)),
  );
  /**
   * For each part of the screen that can read again, by address, what was read since it opened; and the
   * procedure that it follows, if only one.
   */
  readonly #parts = new Map<Map<string, Shown>, string | undefined>();
  readonly #underWay = new BehaviorSubject(0);

  readonly #backs = new Subject<true>();
  /** Emits when the server answers again that was away at the return. */
  readonly serverBack = this.#backs.asObservable();
  /** Emits when something has changed. */
  readonly found = returnsLate().pipe(
    switchMap(() => this.#ask()),
    share(),
  );

  constructor() {
    this.#http.followRead = (answer, path, params, options) => {
      const parts = [...this.#parts].flatMap(([part, only = path]) => (only === path ? part : []));
      // What the start waits for, such as a view, is read once for all screens.
      if (!parts.length || options?.heavy === false) return answer;
      const address = path + this.#http.toUrlParams(params);
      const isOverScreen = this.#dialogs.openDialogs.length > 0;
      return defer(() => {
        this.#underWay.next(this.#underWay.value + 1);
        return answer.pipe(
          tap((reply) => {
            // A file is asked for by a press, and doesn't stay on the screen.
            const isShown = isAnswer(reply) && !(reply.message[0] instanceof Blob);
            const shown = { text: textOf(reply), ask: this.#untold(answer) };
            for (const part of parts) {
              // What a dialog has read anew may still show behind it as it was.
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
   * For a part of the screen that reads again when something has changed, if `only` is given in the answers
   * of that procedure. Gives the function that forgets what has been read so far. Call it in an injection
   * context.
   */
  follow(only?: string): () => void {
    const part = new Map<string, Shown>();
    this.#parts.set(part, only);
    inject(DestroyRef).onDestroy(() => this.#parts.delete(part));
    return () => part.clear();
  }

  #ask(): Observable<true> {
    return defer(() => {
      this.#presses.hold();
      // Parts that stand beside each other share what they have read.
      return new Set([...this.#parts.keys()].flatMap((part) => [...part.values()]));
    }).pipe(
      mergeMap((shown) => shown.ask.pipe(map((reply) => judge(shown, reply)))),
      takeWhile((verdict) => verdict !== Verdict.Changed, true),
      reduce((worst, verdict) => Math.max(worst, verdict), Verdict.Holds),
      tap((verdict) => {
        // Without an answer a press goes on waiting.
        if (verdict === Verdict.Changed) this.#presses.drop();
        else if (verdict !== Verdict.Unanswered) this.#presses.letGo(verdict <= Verdict.Failed);
      }),
      repeat({ delay: (count) => merge(this.#hopes, timer(AGAIN_MS * 2 ** (count - 1))) }),
      takeWhile((verdict) => !CERTAIN.includes(verdict), true),
      switchMap((verdict, round) => {
        if (round && CERTAIN.includes(verdict)) this.#backs.next(true);
        return verdict === Verdict.Changed ? this.#untilRead() : EMPTY;
      }),
      takeUntil(this.#nextScreen),
      finalize(() => this.#presses.letGo(false)),
    );
  }

  /** What is old still shows for a moment. A press on it is dropped. */
  #untilRead(): Observable<true> {
    this.#presses.hold();
    const isRead = this.#underWay.pipe(
      debounceTime(NEXT_READ_MS),
      filter((count) => !count),
      take(1),
      tap(() => this.#presses.drop()),
      ignoreElements(),
    );
    return concat(of(true as const), isRead);
  }

  /** Asks once more, and says nothing of a failure. */
  #untold<T>(answer: Observable<T>): Observable<T> {
    return new Observable((observer) => {
      let asking!: Subscription;
      this.#http.askAhead(Promise.resolve(false), () => (asking = answer.subscribe(observer)));
      return asking;
    });
  }
}

const pathOf = (url: string) => url.split('?')[0];
const textOf = ({ message }: ApiResponse) => JSON.stringify(message);
/** A refusal may stand for an empty list. */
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
