import { inject, Injectable } from '@angular/core';
import { AuthService } from '@core/auth/auth-service';
import type { AuthUser } from '@core/auth/auth-user';
import { keptPerServerAndLanguage } from '@framework/lookups/kept-list';
import type { ViewConfig } from '@framework/view-config/view-config';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';

interface Kept {
  view?: ViewConfig;
  loading?: Promise<ViewConfig | undefined>;
}

/** The texts of every editor's toolbar, kept until the server or the language changes. */
@Injectable({ providedIn: 'root' })
export class EditorToolbarViewConfigService {
  readonly #auth = inject(AuthService);
  readonly #views = inject(KelNgViewConfigService);
  readonly #kept = keptPerServerAndLanguage((): Kept => ({}));

  /** The user that the view was loaded for. */
  userLogged?: AuthUser;

  /** Undefined if the view can't be loaded. The next editor then tries again. */
  async getViewConfig(): Promise<ViewConfig | undefined> {
    const kept = this.#kept();
    return (kept.view ??= await (kept.loading ??= this.#load().finally(() => delete kept.loading)));
  }

  #load(): Promise<ViewConfig | undefined> {
    this.userLogged = this.#auth.getAuthUser();
    const name = `${this.#views.getAppName()}EditorWYSIWYG`;
    return this.#views.loadInterface(name, ['val_cod'], [this.userLogged.userCode]);
  }

  // Public API: organisations' own screens use these.

  get viewConfig(): ViewConfig | undefined {
    return this.#kept().view;
  }
}
