import { signal } from '@angular/core';
import { Latest } from '@core/latest';

/** Entry or exit. */
export type Direction = 'E' | 'S';

/** The recorded direction; "refused" if nothing was recorded, "unknown" if no reply confirms it. */
export type MarkOutcome = Direction | 'refused' | 'unknown';

/** The state of a person's time clock. All screens with a clock share it. */
export class ClockState {
  readonly requests = new Latest();
  /** `undefined` until the server has replied: a guess could record an exit in the morning. */
  readonly direction = signal<Direction | undefined>(undefined);
  readonly asking = signal(false);
  /** Settles when the latest request for the direction has ended. */
  directionRequest?: Promise<void>;
  /** The last request for the direction failed. */
  readonly readFailed = signal(false);
  readonly sending = signal(false);
  readonly locked = signal(false);
  readonly outcome = signal<MarkOutcome | undefined>(undefined);
}
