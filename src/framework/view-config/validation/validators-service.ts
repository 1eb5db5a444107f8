import { inject, Injectable } from '@angular/core';
import { isRecord } from '@core/is-record';
import { KelNgDateService } from '@framework/dates/date-service';
import type { ValidatorMessage } from './validator-message';
import { valueAt } from '@framework/pipes/value-at';
import { ValidatorMessageStore } from './validator-message-store';

/** Holds the texts that tell why a value is refused. */
@Injectable({ providedIn: 'root' })
export class KelNgValidatorsService {
  static readonly config = ValidatorMessageStore.messages;

  readonly #store = inject(ValidatorMessageStore);

  static getValidatorErrorMessage(type: string, error?: unknown): string | undefined {
    const ofType = KelNgValidatorsService.config().filter((entry) => entry.type === type);
    const pattern = isRecord(error) && error['requiredPattern'];
    const text = (ofType.find((entry) => entry.pattern === pattern) ?? ofType[0])?.errorMessage;
    const start = text?.indexOf('${') ?? -1;
    if (start < 0) return text;
    return text.slice(0, start) + String(valueAt(text.slice(start + 2, -1), error) ?? '');
  }

  initialize(): Promise<ValidatorMessage[]> {
    return this.#store.initialize();
  }

  // Public API: organisations' own screens use these.

  static getValue(path: string, record: unknown): unknown {
    return valueAt(path, record);
  }

  static getDate(value: unknown): string {
    return KelNgDateService.getDateStatic(value);
  }
}
