import { DestroyRef, inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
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
  readonly others = new Set<() => boolean>();

  constructor() {
    const unsaved = inject(UnsavedForms);
    this.#auth.holdScreen = () => {
      const holds = unsaved.isAny() || [...this.others].some((isBusy) => isBusy());
      if (holds) void this.#askToSignIn();
      return holds;
    };
  }

  async #askToSignIn(): Promise<void> {
    const dialog = await this.#dialogs.login().catch(() => undefined);
    if (!this.#auth.held()) return dialog?.close();
    if (dialog) await firstValueFrom(dialog.beforeClosed(), { defaultValue: undefined });
    if (this.#auth.held()) await this.#auth.leave();
  }
}
