import { computed, Injectable, signal } from '@angular/core';
import type { ConfigValues } from './config-values';

/**
 * The run-time configuration, which only `ConfigService` changes. Read it there, except in code
 * that `ConfigService` itself needs.
 */
@Injectable({ providedIn: 'root' })
export class CurrentValues {
  readonly values = signal<ConfigValues>({});
  readonly language = computed(() => String(this.values()['locale'] || 'pt').toLowerCase());
}
