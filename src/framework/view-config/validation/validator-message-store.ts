import { inject, Injectable, signal } from '@angular/core';
import { Latest } from '@core/latest';
import { injectLostRead } from '@core/lost-read';
import { KelNgViewConfigService } from '../view-config-service';
import type { ValidatorMessage } from './validator-message';

/**
 * The part of `KelNgValidatorsService` that the root needs. The rest words dates, and would put the
 * date library into the first load.
 */
@Injectable({ providedIn: 'root' })
export class ValidatorMessageStore {
  static readonly messages = signal<readonly ValidatorMessage[]>([]);

  readonly #viewService = inject(KelNgViewConfigService);
  readonly #loads = new Latest();
  readonly #lost = injectLostRead(() => this.initialize());

  /**
   * Reads the messages of the language in use. A slow, earlier read does not replace them, and while
   * they can't be read the former ones stay.
   */
  async initialize(): Promise<ValidatorMessage[]> {
    const isLatest = this.#loads.begin();
    const { messages, isWhole } = await this.#viewService.readValidationMessages();
    if (isLatest()) {
      if (isWhole || messages.length) ValidatorMessageStore.messages.set(messages);
      this.#lost(!isWhole);
    }
    return messages;
  }
}
