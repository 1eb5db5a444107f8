import { InjectionToken, type Provider } from '@angular/core';
import type { ViewConfig, ViewConfigRegistration } from './view-config';

export const APP_VIEW_CONFIG = new InjectionToken<readonly ViewConfigRegistration[][]>(
  'appViewConfig',
);

/**
 * Registers views, for an organisation's own screens or in a test. Add it to the root's providers.
 * If two views have the same name, the later one counts.
 */
export function provideViews(views: readonly ViewConfigRegistration[]): Provider {
  return { provide: APP_VIEW_CONFIG, useValue: views, multi: true };
}

export class ViewConfigEntry {
  /** The object that every successful load of this view returns. Empty until the first one. */
  readonly viewResponse: Partial<ViewConfig> = {};
  /** False if the last load could not read the organisation's rules and texts. */
  isWhole = true;

  constructor(
    readonly viewName: string,
    readonly path: string,
  ) {}

  getPath(): string {
    return this.path;
  }
}

export type ViewConfigRegistry = Map<string, ViewConfigEntry>;

export function buildRegistry(views: readonly ViewConfigRegistration[]): ViewConfigRegistry {
  return new Map(
    views.map(({ viewName, path }) => [viewName, new ViewConfigEntry(viewName, path)]),
  );
}
