import type { ComponentType } from '@angular/cdk/portal';
import { computed, DestroyRef, Directive, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { nothingIfUnread, type ServerRequest, type ServerRow } from '@core/http/read-reply';
import { injectTellSave, readSave } from '@core/http/save-result';
import { Writes } from '@core/http/writes';
import { injectDialog } from '@core/inject-dialog';
import type { CardAction } from '@framework/records/record-card';
import type { DialogResult } from '@framework/screens/dialogs/dialog-data';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { Decisions } from '../decisions';
import { RequestCardBase } from './request-card';

interface Question {
  dialog: ComponentType<unknown>;
  id?: string;
  /** View keys. */
  title: string;
  message: string;
}

/**
 * A card whose menu changes the record while it waits for approval. A change and the decision hold
 * each other back, and the menu says so.
 */
@Directive()
export abstract class ActingCardBase extends RequestCardBase {
  protected readonly dialogs = injectDialog();
  readonly #http = inject(HttpApiService);
  readonly #writes = inject(Writes);
  readonly #decisions = inject(Decisions);
  readonly #request = inject(WorkflowService).getSelectedActivity() ?? { id: 0 };
  readonly #lifetime = inject(DestroyRef);
  readonly #tell = injectTellSave();
  /** The last change may have been stored, and could not be read. */
  #isOld = false;

  protected readonly actions = computed((): CardAction[] => {
    const entries = this.entries();
    const why = this.#decisions.whyHeld(this.#request);
    return why && entries.length ? [{ label: why }] : entries;
  });

  protected abstract entries(): CardAction[];

  /** The record as the server has it now. Without one the card keeps its own. */
  protected abstract read(): Promise<ServerRow | undefined>;

  /** The menu's entry under that view key, while the key is visible and the record allows it. */
  protected entry(key: string, applies: boolean, run: () => Promise<void>): CardAction[] {
    if (!applies || !this.isVisible(key)) return [];
    return [{ label: this.getLabel(key), run: () => void run() }];
  }

  /** Asks, and sends the change. */
  protected change(question: Question, send: () => ServerRequest): Promise<void> {
    return this.act(async () => {
      if (!(await this.#isConfirmed(question))) return;
      const result = await readSave(send(), 'envelope');
      if (result.unconfirmed) this.#tell(result);
      if (result.status > 0) this.#http.handleSuccessMessage(this.getLabel('submitSuccessMsg'));
    });
  }

  /** Runs a change on the record as it is now, and then shows what has become of it. */
  protected async act(change: () => Promise<unknown>): Promise<void> {
    if (this.#decisions.isUnderWay(this.#request)) return;
    const run = async () => {
      if (this.#isOld) await this.#readAgain();
      if (this.#isOld || this.#lifetime.destroyed) return;
      const mayHaveChanged = this.#writes.watch();
      await change();
      if (mayHaveChanged()) await this.#readAgain();
    };
    await this.#decisions.hold([this.#request], run, 'change');
  }

  async #readAgain(): Promise<void> {
    this.#isOld = true;
    try {
      const isOpen = () => !this.#lifetime.destroyed;
      const record = await this.#writes.after(async () => isOpen() && (await this.read()));
      if (record && isOpen()) this.card.set(record);
      this.#isOld = false;
    } catch (failure) {
      nothingIfUnread(failure);
    }
  }

  async #isConfirmed({ dialog, id, title, message }: Question): Promise<boolean> {
    const data = { title: this.getLabel(title), message: this.getLabel(message) };
    const asked = this.dialogs.open<unknown, DialogResult>(dialog, { id, data });
    return (await firstValueFrom(asked.afterClosed()))?.status === 1;
  }
}
