import { DOCUMENT, inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { signalPerPerson } from '@core/user-session';

interface Place {
  /** A name that identifies the list. */
  list: string;
  cards: number;
  heights: readonly number[];
  scrollTop: number;
}

/** Going to the entry's page and back opens two pages. */
const THERE_AND_BACK = 2;

/** Remembers the place in a list from which the user opened an entry's page. */
@Injectable({ providedIn: 'root' })
export class ListPlace {
  readonly #left = signalPerPerson<{ place: Place; page: number } | undefined>(() => undefined);
  readonly #document = inject(DOCUMENT);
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

  /**
   * Call before opening an entry's page, or before the list is created anew. `cards` is the number of
   * visible cards, if the list adds more on scrolling.
   */
  leave(list: string, cards = 0): void {
    const scrollTop = this.#document.querySelector('main')?.scrollTop ?? 0;
    const shown = this.#document.querySelectorAll<HTMLElement>('main record-cards > *');
    const heights = [...shown].map(({ offsetHeight }) => offsetHeight);
    this.#left.set({ place: { list, cards, heights, scrollTop }, page: this.#page });
  }

  /** Scrolls to the place that the user left, if `returnTo` gives one. */
  scrollBack(list: string): void {
    const place = this.returnTo(list);
    if (place) this.#document.querySelector('main')?.scrollTo(0, place.scrollTop);
  }

  /**
   * The place that the user left, if they return straight from the entry's page. If they have opened
   * another page in between, the list starts at the top.
   */
  returnTo(list: string): Place | undefined {
    const left = this.#left();
    this.#left.set(undefined);
    const isBack = left && this.#page - left.page <= THERE_AND_BACK;
    return isBack && left.place.list === list ? left.place : undefined;
  }
}
