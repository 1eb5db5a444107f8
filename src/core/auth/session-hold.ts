import { DestroyRef, ErrorHandler, inject, Injectable } from '@angular/core';
import type { MatDialogRef } from '@angular/material/dialog';
import { firstValueFrom } from 'rxjs';
import { ownTexts } from '../config/own-texts';
import { fetchOnFirstMove } from '../fetch-on-first-move';
import { LONG_MESSAGE_MS, MessageBar } from '../message-bar/message-bar';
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

/**
 * While `isBusy` with the user's request, a lost session asks for the sign-in above the screen, and
 * the user then hears that the request must be made again.
 */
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
  readonly #bar = inject(MessageBar);
  readonly #notDone = ownTexts({
    pt: 'O seu pedido não foi aceite, porque a sessão tinha terminado. Tente de novo.',
    en: 'Your request was not accepted, since the session had ended. Try again.',
  });
  readonly others = new Set<() => boolean>();

  constructor() {
    const unsaved = inject(UnsavedForms);
    this.#auth.holdScreen = () => {
      const isBusy = [...this.others].some((ask) => ask());
      const holds = isBusy || unsaved.isAny();
      if (holds) this.#askToSignIn();
      if (isBusy) void this.#tellWhenBack();
      return holds;
    };
    fetchOnFirstMove(() => this.#dialogs.fetchLogin());
  }

  async #tellWhenBack(): Promise<void> {
    const isSameUser = await firstValueFrom(this.#auth.holdEnded);
    if (isSameUser) this.#bar.show({ message: this.#notDone(), status: 0 }, LONG_MESSAGE_MS);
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
