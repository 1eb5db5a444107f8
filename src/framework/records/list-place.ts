import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { signalPerPerson } from '@core/user-session';

interface Place {
  /** A name that identifies the list. */
  list: string;
  cards: number;
  scrollTop: number;
}

/** Going to the card's page and back opens two pages. */
const THERE_AND_BACK = 2;

/** Remembers the place in a list of cards from which the user opened a card's page. */
@Injectable({ providedIn: 'root' })
export class ListPlace {
  readonly #left = signalPerPerson<{ place: Place; page: number } | undefined>(() => undefined);
  #address = '';
  /**
   * Counts the pages that were opened. Opening the same one again, as the menu can, doesn't count.
   */
  #page = 0;

  constructor() {
    inject(Router).events.subscribe((event) => {
      if (!(event instanceof NavigationEnd) || event.urlAfterRedirects === this.#address) return;
      this.#address = event.urlAfterRedirects;
      this.#page++;
    });
  }

  leave(place: Place): void {
    this.#left.set({ place, page: this.#page });
  }

  /**
   * The place that the user left, if they return straight from the card's page. If they have opened
   * another page in between, the list starts at the top.
   */
  returnTo(list: string): Place | undefined {
    const left = this.#left();
    this.#left.set(undefined);
    const isBack = left && this.#page - left.page <= THERE_AND_BACK;
    return isBack && left.place.list === list ? left.place : undefined;
  }
}
