import { InjectionToken, type Provider } from '@angular/core';
import type { ViewConfig, ViewConfigRegistration } from './view-config';

export const APP_VIEW_CONFIG = new InjectionToken<readonly ViewConfigRegistration[][]>(
  'appViewConfig',
);

/** Registers views at the root, for a host or a test. A later view of the same name wins. */
export function provideViews(views: readonly ViewConfigRegistration[]): Provider {
  return { provide: APP_VIEW_CONFIG, useValue: views, multi: true };
}

export class ViewConfigEntry {
  /** The one object that every load of this view yields; empty until the first. */
  readonly viewResponse: Partial<ViewConfig> = {};
  /** Off while the last load lacks the organisation's words, because their read was lost. */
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
