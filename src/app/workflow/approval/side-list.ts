import { DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { from, type ObservableInput } from 'rxjs';
import { FailedState } from '@framework/screens/bases/failed-state';
import type { LoadingScreen } from '@framework/screens/load-state';

/**
 * Reads a list that shows beside a request. If that fails, `load-state` shows the error in the
 * list's place, and the request stays visible. "Try again" then starts the whole page again. Needs
 * an injection context.
 */
export class SideList implements LoadingScreen {
  readonly #failed = new FailedState();
  readonly #lifetime = inject(DestroyRef);

  readonly error = this.#failed.error;

  constructor(readonly start: () => unknown) {}

  errorText(): string {
    return this.#failed.text(undefined, this.#failed.readFailedText());
  }

  /**
   * Gives an empty list after a failure. If the page closes, the read is cancelled and the promise
   * never settles.
   */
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
