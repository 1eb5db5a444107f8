import { inject, Injectable, signal } from '@angular/core';
import { Latest } from '@core/latest';
import { injectLostRead } from '@core/lost-read';
import { KelNgViewConfigService } from '../view-config-service';
import type { ValidatorMessage } from './validator-message';

/**
 * The part of `KelNgValidatorsService` that the root component needs. The rest formats dates, and
 * would add the date library to the initial download.
 */
@Injectable({ providedIn: 'root' })
export class ValidatorMessageStore {
  static readonly messages = signal<readonly ValidatorMessage[]>([]);

  readonly #viewService = inject(KelNgViewConfigService);
  readonly #loads = new Latest();
  readonly #retryIf = injectLostRead(() => this.initialize());

  /**
   * Reads the messages in the current language. If their file can't be read, the former ones stay.
   * An earlier read that ends later is ignored.
   */
  async initialize(): Promise<ValidatorMessage[]> {
    const isLatest = this.#loads.begin();
    const { messages, isWhole } = await this.#viewService.readValidationMessages();
    if (isLatest()) {
      if (isWhole || messages.length) ValidatorMessageStore.messages.set(messages);
      this.#retryIf(!isWhole);
    }
    return messages;
  }
}
