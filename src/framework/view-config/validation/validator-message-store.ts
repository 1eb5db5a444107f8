import { inject, Injectable, signal } from '@angular/core';
import { Latest } from '@core/latest';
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

  /** Reads the messages of the language in use. A slow, earlier read does not replace them. */
  async initialize(): Promise<ValidatorMessage[]> {
    const isLatest = this.#loads.begin();
    const messages = await this.#viewService.getValidationMessages();
    if (isLatest()) ValidatorMessageStore.messages.set(messages);
    return messages;
  }
}
