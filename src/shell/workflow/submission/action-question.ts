import type { ComponentType } from '@angular/cdk/portal';
import { Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { injectDialog } from '@core/inject-dialog';
import { keptPerPerson } from '@core/visit';
import {
  SubmissionDialogComponent,
  type SubmissionDialogData,
  type SubmissionResult,
} from './submission-dialog';

/**
 * Puts the question before an action on requests. A comment is there again at the next try, until
 * the server has taken the action. `about` names each request with its action.
 */
@Injectable({ providedIn: 'root' })
export class ActionQuestion {
  readonly #dialogs = injectDialog();
  readonly #comments = keptPerPerson(() => new Map<string, string>());

  /** Gives the comment, or nothing when it was not confirmed. */
  ask(data: SubmissionDialogData, about: string[]): Promise<string | undefined> {
    return this.askIn(SubmissionDialogComponent, data, about);
  }

  /** The same in a dialog of one's own, which begins with the data's `observacoes`. */
  async askIn(
    question: ComponentType<unknown>,
    data: object,
    about: string[],
  ): Promise<string | undefined> {
    const comments = this.#comments();
    const [observacoes, ...others] = new Set(about.map((key) => comments.get(key)));
    const dialog = this.#dialogs.open<unknown, SubmissionResult>(question, {
      // A reason that was given for some of them is not the others'.
      data: { ...data, observacoes: others.length ? '' : observacoes },
    });
    const answer = await firstValueFrom(dialog.afterClosed());
    if (answer?.status !== 1) return undefined;
    for (const key of about) comments.set(key, answer.observacoes);
    return answer.observacoes;
  }

  taken(about: string[]): void {
    for (const key of about) this.#comments().delete(key);
  }
}
