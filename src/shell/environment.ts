import { InjectionToken, type EnvironmentProviders, type Provider, type Type } from '@angular/core';
import type { Routes } from '@angular/router';
import type { ClientEnvironment } from '@core/config/config-values';
import type { ViewConfigRegistration } from '@framework/view-config/view-config';

/** What the root, or one lazily loaded area, consists of. */
export interface FeatureModuleDescriptor {
  /**
   * Only organisations' own code reads this and `imports`. Both are empty, since standalone
   * components import what they use themselves.
   */
  declarations: Type<unknown>[];
  imports: Type<unknown>[];
  /** Each area gets its own instances. They stay until the app is closed or reloaded. */
  providers?: (Provider | EnvironmentProviders)[];
  /** Relative to the area's own path. */
  routes: Routes;
  /**
   * True if no screen of the area sends a date in its first requests. When the portal opens with
   * such a screen, these requests then don't wait for the date mask.
   */
  startsWithoutMask?: boolean;
  /** The root component; only the root has it. */
  bootstrap?: Type<unknown>[];
}

/** Imports an area's descriptor file, such as `colaborador-module.ts`. */
export type AreaLoader = () => Promise<FeatureModuleDescriptor>;

/** An area without a loader is not in this build, and has no route. */
export interface Areas {
  colabModule?: AreaLoader;
  timegestModule?: AreaLoader;
  expModule?: AreaLoader;
  workflowModule?: AreaLoader;
  comunicacaoModule?: AreaLoader;
}

export type Loader = () => Promise<unknown>;

/**
 * The screens that the menu opens, by route. Each loads in parallel with its area, not after it.
 */
export type Screens = Record<string, Loader>;

/** The route that the portal opens with, unless an organisation's menu says otherwise. */
export const LIKELY_FIRST_ROUTE = new InjectionToken<string>('LIKELY_FIRST_ROUTE');

/** What is fixed at build time. */
export interface Environment extends ClientEnvironment, Areas {
  appModule: FeatureModuleDescriptor & { bootstrap: Type<unknown>[] };
}

/** What an organisation adds to the client without changing our code. */
export interface Host {
  /** Child routes of `fenwa`, the portal. */
  routes?: Routes;
  views?: ViewConfigRegistration[];
  providers?: (Provider | EnvironmentProviders)[];
}
