import { DestroyRef, inject, signal } from '@angular/core';
import dayjs from 'dayjs';
import { nothingIfUnread } from '@core/http/read-reply';
import { toSaveResult } from '@core/http/save-result';
import { whenLeftOpen } from '@core/left-open';
import { ClockingService, type MarkOrigin } from './clocking-service';

const TICK_MS = 1000;
const LOCK_MS = 60_000;

/**
 * What the card and the clock-in screen share: the running hour, and the way to the person's own
 * clock. That goes on when the screen is left: a mark under way would else be made twice. Make it in
 * an injection context.
 */
export class TimeClock {
  readonly #service = inject(ClockingService);

  readonly now = signal(dayjs(), { equal: (a, b) => a.isSame(b, 'minute') });
  readonly state = this.#service.clock;

  constructor(private readonly origin: MarkOrigin) {
    const ticking = setInterval(() => this.now.set(dayjs()), TICK_MS);
    inject(DestroyRef).onDestroy(() => {
      clearInterval(ticking);
      this.#forgetOutcome();
    });
    // Another device or a terminal may have clocked meanwhile.
    whenLeftOpen(() => {
      this.#forgetOutcome();
      void this.askDirection();
    });
  }

  askDirection(): Promise<void> {
    return (this.state().asked = this.#ask());
  }

  /** A mark under way answers the question itself. */
  async #ask(): Promise<void> {
    const { asking, direction, questions, sending, unread } = this.state();
    if (sending()) return;
    const isLatest = questions.begin();
    asking.set(true);
    const status = await this.#service.getNextMark().catch(nothingIfUnread);
    if (!isLatest()) return;
    direction.set(status && (status.nextMark === 'E' ? 'E' : 'S'));
    unread.set(!status);
    asking.set(false);
  }

  /** Whether the mark counted. Nothing when none was sent. */
  async mark(): Promise<boolean | undefined> {
    const { asked, asking, direction: next, locked, outcome, sending } = this.state();
    const direction = next();
    if (!direction || locked()) return undefined;
    locked.set(true);
    sending.set(true);
    outcome.set(undefined);
    // Whoever comes back may press before the answer. It may be that they have clocked elsewhere.
    if (asking()) await asked;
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
      setTimeout(() => locked.set(false), LOCK_MS);
    } else {
      outcome.set(reply === 'erro' ? 'refused' : 'unknown');
      locked.set(false);
    }
    sending.set(false);
    // It may have counted all the same, and the server would take a second entry.
    if (outcome() === 'unknown') void this.askDirection();
    return counted;
  }

  /**
   * The user has seen what came of the last press. Of a mark under way they have not: that stays
   * for their return.
   */
  #forgetOutcome(): void {
    if (!this.state().locked()) this.state().outcome.set(undefined);
  }
}
