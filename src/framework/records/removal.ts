import { inject, signal } from '@angular/core';
import { MatDialogRef } from '@angular/material/dialog';
import { flattenMessage } from '@core/http/flatten-message';
import { MessageBar } from '@core/message-bar/message-bar';
import { fieldOf } from '@framework/values/field-of';

/** The removal of a card, as its dialog runs it. Make it in a field. */
export class Removal {
  readonly #dialog = inject(MatDialogRef);
  readonly #bar = inject(MessageBar);

  readonly running = signal(false);

  /** Only an answer with a status above 0 is a removal. The dialog then closes with "refresh". */
  async run(card: { removido?: string }, request: () => Promise<unknown>): Promise<void> {
    this.running.set(true);
    // Closed before the answer, the dialog could not tell its list to reload.
    this.#dialog.disableClose = true;
    const answer = await request().catch((failure: unknown) => ({ text: textOf(failure) }));
    const isRemoved = Number(fieldOf(answer, 'status')) > 0;
    if (isRemoved) card.removido = 'S';
    const message = textOf(answer);
    if (message) this.#bar.show({ message, status: isRemoved ? 1 : -1 }, 6000);
    this.#dialog.close(isRemoved ? 'refresh' : undefined);
  }
}

function textOf(answer: unknown): string {
  return typeof answer === 'string'
    ? answer
    : flattenMessage(fieldOf(answer, 'text') ?? fieldOf(answer, 'message') ?? '');
}
