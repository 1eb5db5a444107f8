import { DestroyRef, inject, signal } from '@angular/core';
import dayjs from 'dayjs';
import { first, interval } from 'rxjs';
import { nothingIfUnread } from '@core/http/read-reply';
import { toSaveResult } from '@core/http/save-result';
import { whenLeftOpen } from '@core/left-open';
import { ClockingService, type MarkOrigin } from './clocking-service';

const TICK_MS = 1000;
const LOCK_MS = 60_000;

/**
 * What the clocking card and the clock-in screen share: the current time, and the signed-in user's
 * `ClockState`. That state outlives the screen: otherwise a user who leaves while a mark is being
 * sent, and returns, could send it twice. Create a `TimeClock` in an injection context.
 */
export class TimeClock {
  readonly #service = inject(ClockingService);
  readonly #life = inject(DestroyRef);

  readonly now = signal(dayjs(), { equal: (a, b) => a.isSame(b, 'minute') });
  readonly state = this.#service.clock;

  constructor(private readonly origin: MarkOrigin) {
    const ticking = setInterval(() => this.now.set(dayjs()), TICK_MS);
    this.#life.onDestroy(() => {
      clearInterval(ticking);
      this.#forgetOutcome();
    });
    // While the screen was left open, the user may have clocked on another device or at a terminal.
    whenLeftOpen(() => {
      this.#forgetOutcome();
      void this.loadNextDirection();
    });
  }

  loadNextDirection(): Promise<void> {
    return (this.state().directionRequest = this.#ask());
  }

  /** Does nothing while a mark is being sent: its reply also decides the next direction. */
  async #ask(): Promise<void> {
    const { asking, direction, requests, sending, readFailed } = this.state();
    if (sending()) return;
    const isLatest = requests.begin();
    asking.set(true);
    const status = await this.#service.getNextMark().catch(nothingIfUnread);
    if (!isLatest()) return;
    direction.set(status && (status.nextMark === 'E' ? 'E' : 'S'));
    readFailed.set(!status);
    asking.set(false);
  }

  /** Sends a mark. Resolves to whether the server confirmed it, or `undefined` if none was sent. */
  async mark(): Promise<boolean | undefined> {
    const { directionRequest, asking, direction: next, locked, outcome, sending } = this.state();
    const direction = next();
    if (!direction || locked()) return undefined;
    locked.set(true);
    sending.set(true);
    outcome.set(undefined);
    // A user who returns to the app may click before the new direction has arrived. Wait for it,
    // since they may have clocked elsewhere meanwhile.
    if (asking()) await directionRequest;
    if (next() !== direction) {
      outcome.set('refused');
      locked.set(false);
      sending.set(false);
      return undefined;
    }
    const reply = await this.#service.registaMarcacao(direction, this.origin);
    const counted = toSaveResult(reply).status > 0;
    if (counted) {
      outcome.set(direction);
      next.set(direction === 'E' ? 'S' : 'E');
      // Compares times, because timers stand still while a phone sleeps. A difference below 0 means
      // that the device's clock was set back.
      const start = Date.now();
      interval(TICK_MS)
        .pipe(first(() => Math.abs(Date.now() - start) >= LOCK_MS))
        .subscribe(() => {
          locked.set(false);
          // `#forgetOutcome` left the message, since the clock was still locked. By now the screen
          // has closed, or a phone has slept for hours.
          const isOld = this.#life.destroyed || Date.now() - start > 60 * LOCK_MS;
          if (isOld) outcome.set(undefined);
        });
    } else {
      outcome.set(reply === 'erro' ? 'refused' : 'unknown');
      locked.set(false);
    }
    sending.set(false);
    // The mark may have been recorded all the same. Ask for the new direction, since the server
    // would accept a second entry.
    if (outcome() === 'unknown') void this.loadNextDirection();
    return counted;
  }

  /**
   * Removes the message about the last mark, which the user has seen by now. While `locked`, it
   * stays: the mark may still be under way, and they see its outcome when they return.
   */
  #forgetOutcome(): void {
    if (!this.state().locked()) this.state().outcome.set(undefined);
  }
}
