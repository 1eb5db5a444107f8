import { DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { from, type ObservableInput } from 'rxjs';
import { FailedState } from '@framework/screens/bases/failed-state';
import type { LoadingScreen } from '@framework/screens/load-state';

/**
 * The read of a list that stands beside a request. Its failure shows in the list's place, through
 * `load-state`, and the request stays until the user has its page start again. Needs an injection
 * context.
 */
export class SideList implements LoadingScreen {
  readonly #failed = new FailedState();
  readonly #lifetime = inject(DestroyRef);

  readonly error = this.#failed.error;

  constructor(readonly start: () => unknown) {}

  errorText(): string {
    return this.#failed.text(undefined, this.#failed.unreadText());
  }

  /** No rows after a failure. When the page closes the read is cancelled, and this never settles. */
  read<T>(rows: ObservableInput<T[]>): Promise<T[]> {
    this.error.set(false);
    return new Promise((resolve) => {
      const error = (failure: unknown) => {
        this.#failed.fail(failure);
        resolve([]);
      };
      from(rows).pipe(takeUntilDestroyed(this.#lifetime)).subscribe({ next: resolve, error });
    });
  }
}
