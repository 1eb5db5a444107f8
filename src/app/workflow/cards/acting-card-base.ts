import type { ComponentType } from '@angular/cdk/portal';
import { DestroyRef, Directive, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { nothingIfUnread, type ServerRequest, type ServerRow } from '@core/http/read-reply';
import { injectTellSave, readSave } from '@core/http/save-result';
import { Writes } from '@core/http/writes';
import { injectDialog } from '@core/inject-dialog';
import type { CardAction } from '@framework/records/record-card';
import type { DialogResult } from '@framework/screens/dialogs/dialog-data';
import { whenStored } from '@framework/screens/when-stored';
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
  readonly #lifetime = inject(DestroyRef);
  readonly #tell = injectTellSave();
  readonly #stored = whenStored(() => this.#hasActed && void this.#readAgain());
  /** Whether the card shows the record as the server has it. */
  #isCurrent = inject(Writes).isUnderWay() ? this.#readAgain() : Promise.resolve(true);
  #hasActed = false;
  #changing = false;

  /** The record as the server has it now. Without one the card keeps its own. */
  protected abstract read(): Promise<ServerRow | undefined>;

  /** Begins every action. False while the record that the last one may have changed can't be read. */
  protected async mayAct(): Promise<boolean> {
    this.#hasActed = true;
    return (await this.#isCurrent) || this.#readAgain();
  }

  /** The menu's entry under that view key, while the key is visible and the record allows it. */
  protected entry(key: string, applies: boolean, run: () => Promise<void>): CardAction[] {
    if (!applies || !this.isVisible(key)) return [];
    return [{ label: this.getLabel(key), run: () => void run() }];
  }

  /** Asks, and sends the change once. */
  protected async change(question: Question, send: () => ServerRequest): Promise<void> {
    if (this.#changing) return;
    this.#changing = true;
    try {
      if (!(await this.mayAct()) || !(await this.#isConfirmed(question))) return;
      const result = await readSave(send(), 'envelope');
      if (result.unconfirmed) this.#tell(result);
      if (result.status > 0) this.#http.handleSuccessMessage(this.getLabel('submitSuccessMsg'));
    } finally {
      this.#changing = false;
    }
  }

  #readAgain(): Promise<boolean> {
    const show = (record?: ServerRow) => {
      if (record && !this.#lifetime.destroyed) this.card.set(record);
      return true;
    };
    const read = this.#stored.latest(() => this.read());
    return (this.#isCurrent = read.then(show, (failure) => !!nothingIfUnread(failure)));
  }

  async #isConfirmed({ dialog, id, title, message }: Question): Promise<boolean> {
    const data = { title: this.getLabel(title), message: this.getLabel(message) };
    const asked = this.dialogs.open<unknown, DialogResult>(dialog, { id, data });
    return (await firstValueFrom(asked.afterClosed()))?.status === 1;
  }
}
