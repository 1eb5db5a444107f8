import { inject, signal } from '@angular/core';
import { MatDialogRef } from '@angular/material/dialog';
import { injectTellSave, toFailedSave, toSaveResult } from '@core/http/save-result';

/** Removes a card, for the dialog that asks about it. Create it in an injection context. */
export class Removal {
  readonly #dialog = inject(MatDialogRef);
  readonly #tell = injectTellSave();

  readonly running = signal(false);

  /**
   * Sends the request and closes the dialog. The dialog's result is "refresh" if a status above 0
   * confirms the removal. Without a clear reply, the list behind the dialog reads again by itself.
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
