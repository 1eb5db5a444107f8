import { InjectionToken, type EnvironmentProviders, type Provider, type Type } from '@angular/core';
import type { Routes } from '@angular/router';
import type { ClientEnvironment } from '@core/config/config-values';
import type { ViewConfigRegistration } from '@framework/view-config/view-config';

/** What the root, or one lazily loaded area, consists of. */
export interface FeatureModuleDescriptor {
  /** Only hosts read this and `imports`. Both are empty: standalone screens import what they place. */
  declarations: Type<unknown>[];
  imports: Type<unknown>[];
  /** An area gets its own copy of each, kept for the rest of the run. */
  providers?: (Provider | EnvironmentProviders)[];
  /** Relative to the area's own path. */
  routes: Routes;
  /**
   * No screen of the area names a date in the requests of its first moment. On a page load they go
   * out beside the one for the date mask.
   */
  startsWithoutMask?: boolean;
  /** The root component; only the root has it. */
  bootstrap?: Type<unknown>[];
}

/** Imports an area's descriptor file, on the first entry into the area. */
export type AreaLoader = () => Promise<FeatureModuleDescriptor>;

/** An area without a loader is not in this build, and has no route. */
export interface Areas {
  colabModule?: AreaLoader;
  timegestModule?: AreaLoader;
  expModule?: AreaLoader;
  workflowModule?: AreaLoader;
  comunicacaoModule?: AreaLoader;
}

/** Imports a lazy file. */
export type Loader = () => Promise<unknown>;

/** The screens that the menu opens, by route. Each is fetched beside its area, and not after it. */
export type Screens = Record<string, Loader>;

/** The route that the portal opens with, unless an organisation's menu says otherwise. */
export const LIKELY_FIRST_ROUTE = new InjectionToken<string>('LIKELY_FIRST_ROUTE');

/** What is fixed at build time. */
export interface Environment extends ClientEnvironment, Areas {
  appModule: FeatureModuleDescriptor & { bootstrap: Type<unknown>[] };
}

/** What a host adds to the client without touching its lists. */
export interface Host {
  /** Below "fenwa". */
  routes?: Routes;
  views?: ViewConfigRegistration[];
  providers?: (Provider | EnvironmentProviders)[];
}
