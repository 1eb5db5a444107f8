import {
  computed,
  DestroyRef,
  DOCUMENT,
  inject,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { ScreenSize } from '@framework/frame/screen/screen-size';
import { ListPlace } from './list-place';

const PAUSE_MS = 1000;

/** A list that is shown a screenful at a time; `more-cards` makes it grow. Needs an injection context. */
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
  readonly #document = inject(DOCUMENT);
  #step?: ReturnType<typeof setTimeout>;

  readonly items = this.#items.asReadonly();
  /** The cards of one step, fixed when the items arrive. */
  readonly sliceBy = this.#sliceBy.asReadonly();
  readonly loadingMore = this.#loadingMore.asReadonly();
  readonly visible = computed(() => this.#items().slice(0, this.#count()));
  readonly hasMore = computed(() => this.#count() < this.#items().length);

  /** Where `more-cards` scrolls to once the cards are drawn. */
  readonly scrollTop = signal(0);

  /**
   * Where nobody calls `set`, the items are what `follows` gives. The reader keeps their place through
   * its changes, until there is nothing left. Rows are smaller than cards: they come so many at a time
   * as `rows` says, and without a pause.
   */
  constructor(
    private readonly follows: () => readonly T[] = () => [],
    private readonly rows = 0,
  ) {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.#step));
  }

  /**
   * Starts again with the first slice of `items`, or where `leave` was called for the same name. A
   * step that still waits is dropped.
   */
  set(items: readonly T[], name = ''): void {
    clearTimeout(this.#step);
    this.#loadingMore.set(false);
    this.#items.set(items);
    this.#sliceBy.set(this.#sliceNow());
    const place = name ? this.#place.returnTo(name) : undefined;
    this.#count.set(Math.max(this.#sliceBy(), place?.cards ?? 0));
    this.scrollTop.set(place?.scrollTop ?? 0);
  }

  /** Changes the items, and shows as many as before. */
  update(change: (items: readonly T[]) => readonly T[]): void {
    this.#items.update(change);
  }

  /** Shows at least the first `count`. */
  reach(count: number): void {
    this.#count.update((shown) => Math.max(shown, count));
  }

  /** The page of one of the cards opens. The way back leads to the same place. */
  leave(name: string): void {
    const scrollTop = this.#document.querySelector('main')?.scrollTop ?? 0;
    this.#place.leave({ list: name, cards: this.#count(), scrollTop });
  }

  loadMore(): void {
    if (!this.hasMore() || this.#loadingMore()) return;
    this.#loadingMore.set(true);
    this.#step = setTimeout(
      () => {
        this.#count.update((count) => count + this.#sliceBy());
        // Only after the turn, so that a scroll event from before the new cards adds no second slice.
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
