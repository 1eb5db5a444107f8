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
  /** The view keys of the dialog's title and message. */
  title: string;
  message: string;
}

/**
 * The base of cards whose menu can change the record while it waits for approval. While a change is
 * being sent, the request can't be decided on, and vice versa. The menu says so.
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
  /** True if the last change may have been stored, but the record could not be read again. */
  #isOutdated = false;

  protected readonly actions = computed((): CardAction[] => {
    const entries = this.entries();
    const why = this.#decisions.whyHeld(this.#request);
    return why && entries.length ? [{ label: why }] : entries;
  });

  protected abstract entries(): CardAction[];

  /** Reads the record again. If this gives `undefined`, the card keeps the record that it has. */
  protected abstract read(): Promise<ServerRow | undefined>;

  /**
   * A list with one menu entry, which has the label of the view's `key`. The list is empty if the
   * view hides the key, or if the entry doesn't apply to the record.
   */
  protected entry(key: string, applies: boolean, run: () => Promise<void>): CardAction[] {
    if (!applies || !this.isVisible(key)) return [];
    return [{ label: this.getLabel(key), run: () => void run() }];
  }

  protected change(question: Question, send: () => ServerRequest): Promise<void> {
    return this.act(async () => {
      if (!(await this.#isConfirmed(question))) return;
      const result = await readSave(send(), 'envelope');
      if (result.unconfirmed) this.#tell(result);
      if (result.status > 0) this.#http.handleSuccessMessage(this.getLabel('submitSuccessMsg'));
    });
  }

  /** Makes sure that the record is up to date, runs a change, and shows the changed record. */
  protected async act(change: () => Promise<unknown>): Promise<void> {
    if (this.#decisions.isUnderWay(this.#request)) return;
    const run = async () => {
      if (this.#isOutdated) await this.#readAgain();
      if (this.#isOutdated || this.#lifetime.destroyed) return;
      const mayHaveChanged = this.#writes.watch();
      await change();
      if (mayHaveChanged()) await this.#readAgain();
    };
    await this.#decisions.hold([this.#request], run, 'change');
  }

  async #readAgain(): Promise<void> {
    this.#isOutdated = true;
    try {
      const isOpen = () => !this.#lifetime.destroyed;
      const record = await this.#writes.after(async () => isOpen() && (await this.read()));
      if (record && isOpen()) this.card.set(record);
      this.#isOutdated = false;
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
