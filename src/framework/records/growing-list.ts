import { computed, DestroyRef, inject, signal } from '@angular/core';
import { ScreenSize } from '@framework/frame/screen/screen-size';

const PAUSE_MS = 1000;

/** A list that is shown a screenful at a time; `more-cards` makes it grow. Needs an injection context. */
export class GrowingList<T> {
  readonly #screen = inject(ScreenSize);
  readonly #items = signal<readonly T[]>([]);
  readonly #count = signal(0);
  readonly #sliceBy = signal(0);
  readonly #loadingMore = signal(false);
  #step?: ReturnType<typeof setTimeout>;

  readonly items = this.#items.asReadonly();
  /** The cards of one step, fixed when the items arrive. */
  readonly sliceBy = this.#sliceBy.asReadonly();
  readonly loadingMore = this.#loadingMore.asReadonly();
  readonly visible = computed(() => this.#items().slice(0, this.#count()));
  readonly hasMore = computed(() => this.#count() < this.#items().length);

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.#step));
  }

  /** Starts again with the first slice of `items`, or with `least` of them. A step that still waits is dropped. */
  set(items: readonly T[], least = 0): void {
    clearTimeout(this.#step);
    const alias = this.#screen.alias();
    this.#sliceBy.set(alias === 'xs' ? 4 : alias === 'sm' ? 8 : 12);
    this.#loadingMore.set(false);
    this.#items.set(items);
    this.#count.set(Math.max(this.#sliceBy(), least));
  }

  /** Changes the items, and shows as many as before. */
  update(change: (items: readonly T[]) => readonly T[]): void {
    this.#items.update(change);
  }

  loadMore(): void {
    if (!this.hasMore() || this.#loadingMore()) return;
    this.#loadingMore.set(true);
    this.#step = setTimeout(() => {
      this.#count.update((count) => count + this.#sliceBy());
      // Only after the turn, so that a scroll event from before the new cards adds no second slice.
      this.#step = setTimeout(() => this.#loadingMore.set(false));
    }, PAUSE_MS);
  }
}
