import type { ComponentType } from '@angular/cdk/portal';
import { Directive, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import type { ServerRequest } from '@core/http/read-reply';
import { injectTellSave, readSave } from '@core/http/save-result';
import { injectDialog } from '@core/inject-dialog';
import type { CardAction } from '@framework/records/record-card';
import type { DialogResult } from '@framework/screens/dialogs/dialog-data';
import { RequestCardBase } from './request-card';

interface Question {
  dialog: ComponentType<unknown>;
  id?: string;
  /** View keys. */
  title: string;
  message: string;
}

/** A card whose menu changes the record while it waits for approval. */
@Directive()
export abstract class ActingCardBase extends RequestCardBase {
  protected readonly dialogs = injectDialog();
  readonly #http = inject(HttpApiService);
  readonly #tell = injectTellSave();
  #changing = false;

  /** Shows the record as the server has it now. Without one the card keeps its own. */
  protected abstract readAgain(): void;

  /** The menu's entry under that view key, while the key is visible and the record allows it. */
  protected entry(key: string, applies: boolean, run: () => Promise<void>): CardAction[] {
    if (!applies || !this.isVisible(key)) return [];
    return [{ label: this.getLabel(key), run: () => void run() }];
  }

  /** Asks, sends the change once, and then shows the changed record. */
  protected async change(question: Question, send: () => ServerRequest): Promise<void> {
    if (this.#changing) return;
    this.#changing = true;
    try {
      if (!(await this.#isConfirmed(question))) return;
      const result = await readSave(send(), 'envelope');
      if (result.unconfirmed) this.#tell(result);
      if (result.status <= 0) return;
      this.readAgain();
      this.#http.handleSuccessMessage(this.getLabel('submitSuccessMsg'));
    } finally {
      this.#changing = false;
    }
  }

  async #isConfirmed({ dialog, id, title, message }: Question): Promise<boolean> {
    const data = { title: this.getLabel(title), message: this.getLabel(message) };
    const asked = this.dialogs.open<unknown, DialogResult>(dialog, { id, data });
    return (await firstValueFrom(asked.afterClosed()))?.status === 1;
  }
}
