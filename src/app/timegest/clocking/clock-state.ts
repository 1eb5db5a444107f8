import { signal } from '@angular/core';
import { Latest } from '@core/latest';

/** Entry or exit. */
export type Direction = 'E' | 'S';

/** The direction that counted, or that the mark was not taken, or that the server said nothing. */
export type MarkOutcome = Direction | 'refused' | 'unknown';

/** What a person's clocks know, whichever screen they stand on. */
export class ClockState {
  readonly questions = new Latest();
  /** Nothing until the server has said it: a guess would register an exit in the morning. */
  readonly direction = signal<Direction | undefined>(undefined);
  readonly asking = signal(false);
  /** Settles with the latest answer. */
  asked?: Promise<void>;
  /** The server was asked for the direction, and has not said it. */
  readonly unread = signal(false);
  readonly sending = signal(false);
  readonly locked = signal(false);
  readonly outcome = signal<MarkOutcome | undefined>(undefined);
}
