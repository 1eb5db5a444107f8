import { inject, signal } from '@angular/core';
import { MatDialogRef } from '@angular/material/dialog';
import { injectTellSave, toFailedSave, toSaveResult } from '@core/http/save-result';

/** The removal of a card, as its dialog runs it. Make it in an injection context. */
export class Removal {
  readonly #dialog = inject(MatDialogRef);
  readonly #tell = injectTellSave();

  readonly running = signal(false);

  /**
   * Only an answer with a status above 0 is a removal. The dialog then closes with "refresh". After an
   * unconfirmed one the list behind it, which reads again, shows whether the card is gone.
   */
  async run(card: { removido?: string }, request: () => Promise<unknown>): Promise<void> {
    if (this.running()) return;
    this.running.set(true);
    this.#dialog.disableClose = true;
    const result = await request().then(toSaveResult, toFailedSave);
    const isRemoved = result.status > 0;
    if (isRemoved) card.removido = 'S';
    this.#tell({ ...result, status: isRemoved ? 1 : -1 });
    this.#dialog.close(isRemoved ? 'refresh' : undefined);
  }
}
