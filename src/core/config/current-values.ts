import { computed, Injectable, signal } from '@angular/core';
import type { ConfigValues } from './config-values';

/** The run-time configuration as it stands. Only `ConfigService` changes it, and everyone else asks that. */
@Injectable({ providedIn: 'root' })
export class CurrentValues {
  readonly values = signal<ConfigValues>({});
  /** `locale` in lower case, "pt" when there is none. */
  readonly language = computed(() => String(this.values()['locale'] || 'pt').toLowerCase());
}
