import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { signalPerPerson } from '@core/visit';

interface Place {
  /** The list's name: whatever tells it from others. */
  list: string;
  cards: number;
  scrollTop: number;
}

/** To the card's page, and back. */
const THERE_AND_BACK = 2;

/** Where the user last left a list of cards for the page of one of them. */
@Injectable({ providedIn: 'root' })
export class ListPlace {
  readonly #left = signalPerPerson<{ place: Place; page: number } | undefined>(() => undefined);
  #address = '';
  /** Counts the pages that were opened. The menu may open one twice. */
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

  /** Only straight from the card's page: who comes by the menu starts at the top. */
  returnTo(list: string): Place | undefined {
    const left = this.#left();
    this.#left.set(undefined);
    const isBack = left && this.#page - left.page <= THERE_AND_BACK;
    return isBack && left.place.list === list ? left.place : undefined;
  }
}
