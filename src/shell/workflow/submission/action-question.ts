import type { ComponentType } from '@angular/cdk/portal';
import { Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { injectDialog } from '@core/inject-dialog';
import { keptPerPerson } from '@core/user-session';
import {
  SubmissionDialogComponent,
  type SubmissionDialogData,
  type SubmissionResult,
} from './submission-dialog';

/**
 * Asks the user to confirm an action on requests, with a comment. If the action then fails, the
 * next dialog for it starts with the same comment. The comment is kept under the keys in `about`:
 * one for each request and action.
 */
@Injectable({ providedIn: 'root' })
export class ActionQuestion {
  readonly #dialogs = injectDialog();
  readonly #comments = keptPerPerson(() => new Map<string, string>());

  /** Resolves to the comment, or to `undefined` if the user doesn't confirm the action. */
  ask(data: SubmissionDialogData, about: string[]): Promise<string | undefined> {
    return this.askIn(SubmissionDialogComponent, data, about);
  }

  /**
   * Like `ask`, but opens the caller's own dialog. The dialog must prefill the comment with
   * `observacoes` from its data, and close with a `SubmissionResult`.
   */
  async askIn(
    question: ComponentType<unknown>,
    data: object,
    about: string[],
  ): Promise<string | undefined> {
    const comments = this.#comments();
    const [observacoes, ...others] = new Set(about.map((key) => comments.get(key)));
    const dialog = this.#dialogs.open<unknown, SubmissionResult>(question, {
      // Prefill the comment only if it's the same for all these requests.
      data: { ...data, observacoes: others.length ? '' : observacoes },
    });
    const answer = await firstValueFrom(dialog.afterClosed());
    if (answer?.status !== 1) return undefined;
    for (const key of about) comments.set(key, answer.observacoes);
    return answer.observacoes;
  }

  /** Call this once the action has succeeded, or is no longer possible. */
  forgetComments(about: string[]): void {
    for (const key of about) this.#comments().delete(key);
  }
}
