import { computed, DestroyRef, inject, linkedSignal, signal, untracked } from '@angular/core';
import { ScreenSize } from '@framework/frame/screen/screen-size';
import { ListPlace } from './list-place';

const PAUSE_MS = 1000;

/**
 * A list that shows one screenful, and more whenever `more-cards` asks. Needs an injection context.
 */
export class GrowingList<T> {
  readonly #screen = inject(ScreenSize);
  readonly #items = linkedSignal(() => this.follows());
  readonly #hasItems = computed(() => this.#items().length > 0);
  readonly #sliceBy = linkedSignal({
    source: this.#hasItems,
    computation: () => untracked(() => this.#sliceNow()),
  });
  readonly #count = linkedSignal({ source: this.#hasItems, computation: () => this.#sliceBy() });
  readonly #loadingMore = signal(false);
  readonly #place = inject(ListPlace);
  #step?: ReturnType<typeof setTimeout>;

  readonly items = this.#items.asReadonly();
  /** How many cards each step adds. It depends on the screen's width when the items arrive. */
  readonly sliceBy = this.#sliceBy.asReadonly();
  readonly loadingMore = this.#loadingMore.asReadonly();
  readonly visible = computed(() => this.#items().slice(0, this.#count()));
  readonly hasMore = computed(() => this.#count() < this.#items().length);

  /** The position to which `more-cards` scrolls once the cards are rendered. */
  readonly scrollTop = signal(0);
  /** How high the cards were when the user left, for a list whose cards grow as their data loads. */
  readonly heights = signal<readonly number[]>([]);

  /**
   * `follows` returns the items; leave it out if you call `set`. When they change, as many stay
   * visible as before; after an empty list, the first screenful shows again. With `rows`, each step
   * adds that many items, without a pause.
   */
  constructor(
    private readonly follows: () => readonly T[] = () => [],
    private readonly rows = 0,
  ) {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.#step));
  }

  /**
   * Replaces the items and shows the first screenful. If the user has just come back from a card's
   * page, shows the place where `leave` was called with the same `name`. Cancels a step that is
   * still waiting.
   */
  set(items: readonly T[], name = ''): void {
    clearTimeout(this.#step);
    this.#loadingMore.set(false);
    this.#items.set(items);
    this.#sliceBy.set(this.#sliceNow());
    const place = name ? this.#place.returnTo(name) : undefined;
    this.#count.set(Math.max(this.#sliceBy(), place?.cards ?? 0));
    this.scrollTop.set(place?.scrollTop ?? 0);
    this.heights.set(place?.heights ?? []);
  }

  /** Changes the items, and shows as many as before. */
  update(change: (items: readonly T[]) => readonly T[]): void {
    this.#items.update(change);
  }

  /** Shows at least the first `count` items. */
  reach(count: number): void {
    this.#count.update((shown) => Math.max(shown, count));
  }

  /** Call before opening a card's page, so that "back" returns to this place. */
  leave(name: string): void {
    this.#place.leave(name, this.#count());
  }

  loadMore(): void {
    if (!this.hasMore() || this.#loadingMore()) return;
    this.#loadingMore.set(true);
    this.#step = setTimeout(
      () => {
        this.#count.update((count) => count + this.#sliceBy());
        // Wait one more turn: a scroll event from before the new cards would otherwise add more.
        this.#step = setTimeout(() => this.#loadingMore.set(false));
      },
      this.rows ? 0 : PAUSE_MS,
    );
  }

  #sliceNow(): number {
    const alias = this.#screen.alias();
    return this.rows || (alias === 'xs' ? 4 : alias === 'sm' ? 8 : 12);
  }
}
