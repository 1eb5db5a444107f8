import { DestroyRef, ErrorHandler, inject, Injectable } from '@angular/core';
import type { MatDialogRef } from '@angular/material/dialog';
import { firstValueFrom } from 'rxjs';
import { fetchOnFirstMove } from '../fetch-on-first-move';
import { UnsavedForms, type UnsavedForm } from '../unsaved-forms';
import { injectAuthDialogs } from './auth-dialogs';
import { AuthService } from './auth-service';

/**
 * While the form is unsaved, the user is asked before it is left, and a lost session asks for the
 * sign-in above it. Call it in a constructor.
 */
export function holdWhileUnsaved(form: UnsavedForm): void {
  inject(SessionHold);
  inject(DestroyRef).onDestroy(inject(UnsavedForms).add(form));
}

/** While `isBusy`, a lost session asks for the sign-in above the screen, which may be left freely. */
export function holdSessionWhile(isBusy: () => boolean): void {
  const { others } = inject(SessionHold);
  others.add(isBusy);
  inject(DestroyRef).onDestroy(() => others.delete(isBusy));
}

/** Comes with the first form, so the sign-in page does without it. */
@Injectable({ providedIn: 'root' })
class SessionHold {
  readonly #auth = inject(AuthService);
  readonly #dialogs = injectAuthDialogs();
  readonly #errors = inject(ErrorHandler);
  readonly others = new Set<() => boolean>();

  constructor() {
    const unsaved = inject(UnsavedForms);
    this.#auth.holdScreen = () => {
      const holds = unsaved.isAny() || [...this.others].some((isBusy) => isBusy());
      if (holds) this.#askToSignIn();
      return holds;
    };
    fetchOnFirstMove(() => this.#dialogs.fetchLogin());
  }

  #askToSignIn(): void {
    this.#dialogs.login().then(
      (dialog) => this.#follow(dialog),
      // The form stays. When to load a new version, which has that code, is for the user to say.
      (failure: unknown) => this.#errors.handleError(failure),
    );
  }

  async #follow(dialog: MatDialogRef<unknown> | undefined): Promise<void> {
    if (!this.#auth.held()) return dialog?.close();
    if (dialog) await firstValueFrom(dialog.beforeClosed(), { defaultValue: undefined });
    if (this.#auth.held()) await this.#auth.leave();
  }
}
