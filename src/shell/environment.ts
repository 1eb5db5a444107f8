import type { EnvironmentProviders, Provider } from '@angular/core';
import type { Routes } from '@angular/router';
import type { ClientEnvironment } from '../core/config/config-values';
import type { ViewConfigRegistration } from '../framework/views/config/view-config';

export type Environment = ClientEnvironment;

/** What a host adds to the client without touching its lists. */
export interface Host {
  /** Below "fenwa". */
  routes?: Routes;
  views?: ViewConfigRegistration[];
  providers?: (Provider | EnvironmentProviders)[];
}
