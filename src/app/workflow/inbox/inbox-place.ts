import { Injectable } from '@angular/core';
import { signalPerPerson } from '@core/visit';

interface Place {
  /** The type of activity that was listed. */
  type: string;
  cards: number;
  scrollTop: number;
}

/** Where the approver left the inbox for one of its requests. */
@Injectable()
export class InboxPlace {
  readonly #place = signalPerPerson<Place | undefined>(() => undefined);

  leave(place: Place): void {
    this.#place.set(place);
  }

  /** Serves one return, and only to the same type. */
  returnTo(type: string): Place | undefined {
    const place = this.#place();
    this.#place.set(undefined);
    return place?.type === type ? place : undefined;
  }
}
