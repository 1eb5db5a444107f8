import { DestroyRef, inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { injectAuthDialogs } from './auth-dialogs';
import { AuthService } from './auth-service';

/** While `isUnsaved`, a lost session asks for the sign-in above the screen, and does not leave it. Call it in a constructor. */
export function holdWhileUnsaved(isUnsaved: () => boolean): void {
  const { forms } = inject(SessionHold);
  forms.add(isUnsaved);
  inject(DestroyRef).onDestroy(() => forms.delete(isUnsaved));
}

/** Comes with the first form, so the sign-in page does without it. */
@Injectable({ providedIn: 'root' })
class SessionHold {
  readonly #auth = inject(AuthService);
  readonly #dialogs = injectAuthDialogs();
  readonly forms = new Set<() => boolean>();

  constructor() {
    this.#auth.holdScreen = () => {
      const isUnsaved = [...this.forms].some((ask) => ask());
      if (isUnsaved) void this.#askToSignIn();
      return isUnsaved;
    };
  }

  async #askToSignIn(): Promise<void> {
    const dialog = await this.#dialogs.login().catch(() => undefined);
    if (!this.#auth.held()) return dialog?.close();
    if (dialog) await firstValueFrom(dialog.beforeClosed(), { defaultValue: undefined });
    if (this.#auth.held()) await this.#auth.leave();
  }
}
