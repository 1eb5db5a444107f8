import { DestroyRef, inject, signal } from '@angular/core';
import dayjs from 'dayjs';
import { nothingIfUnread } from '@core/http/read-reply';
import { toSaveResult } from '@core/http/save-result';
import { Latest } from '@core/latest';
import { ClockingService, type Direction, type MarkOrigin } from './clocking-service';

const TICK_MS = 1000;
const LOCK_MS = 60_000;

/** The direction that counted, or that the server said no, or that it said nothing. */
export type MarkOutcome = Direction | 'refused' | 'unknown';

/**
 * What the card and the clock-in screen share: the running hour, the next direction and the lock.
 * Make it in an injection context; its timers end with that.
 */
export class TimeClock {
  readonly #service = inject(ClockingService);
  readonly #lifetime = inject(DestroyRef);
  readonly #questions = new Latest();
  #unlocking?: ReturnType<typeof setTimeout>;

  readonly now = signal(dayjs(), { equal: (a, b) => a.isSame(b, 'minute') });
  /** Nothing until the server has said it: a guess would register an exit in the morning. */
  readonly direction = signal<Direction | undefined>(undefined);
  readonly asking = signal(false);
  /** The server was asked for the direction, and has not said it. */
  readonly unread = signal(false);
  readonly sending = signal(false);
  readonly locked = signal(false);
  readonly outcome = signal<MarkOutcome | undefined>(undefined);

  constructor(private readonly origin: MarkOrigin) {
    const ticking = setInterval(() => this.now.set(dayjs()), TICK_MS);
    this.#lifetime.onDestroy(() => {
      clearInterval(ticking);
      clearTimeout(this.#unlocking);
    });
  }

  async askDirection(): Promise<void> {
    const isLatest = this.#questions.begin();
    this.asking.set(true);
    const status = await this.#service.getNextMark().catch(nothingIfUnread);
    if (!isLatest()) return;
    this.direction.set(status && (status.nextMark === 'E' ? 'E' : 'S'));
    this.unread.set(!status);
    this.asking.set(false);
  }

  /** Whether the mark counted. Nothing when none was sent. */
  async mark(): Promise<boolean | undefined> {
    const direction = this.direction();
    if (!direction || this.locked()) return undefined;
    this.locked.set(true);
    this.sending.set(true);
    this.outcome.set(undefined);
    const reply = await this.#service.registaMarcacao(direction, this.origin);
    this.sending.set(false);

    if (toSaveResult(reply).status <= 0) {
      this.outcome.set(reply === 'erro' ? 'refused' : 'unknown');
      this.locked.set(false);
      return false;
    }
    this.outcome.set(direction);
    this.direction.set(direction === 'E' ? 'S' : 'E');
    if (!this.#lifetime.destroyed) {
      this.#unlocking = setTimeout(() => this.locked.set(false), LOCK_MS);
    }
    return true;
  }
}
