import { afterRenderEffect, DOCUMENT, inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';

/**
 * Sets the page's title, which the browser shows in its tab and history: the screen's name first,
 * the product's last. Also labels the main content with the screen's name, for screen readers.
 */
@Injectable({ providedIn: 'root' })
export class PageTitle {
  /**
   * The names of the breadcrumbs, from the screen up to the area. The layout keeps them current.
   */
  readonly trail = signal<string[]>([]);

  /** The names of the screens outside the main menu, by the last segment of their address. */
  readonly #ownScreens = ownTexts<Partial<Record<string, string>>>({
    pt: {
      login: 'Entrar',
      welcome: 'Início',
      config: 'Configurações',
      profile: 'Perfil',
      noAccess: 'Sem acesso',
    },
    en: {
      login: 'Sign in',
      welcome: 'Welcome',
      config: 'Settings',
      profile: 'Profile',
      noAccess: 'No access',
    },
  });

  constructor() {
    const page = inject(DOCUMENT);
    const router = inject(Router);
    const config = inject(ConfigService);
    afterRenderEffect(() => {
      const address = String(router.lastSuccessfulNavigation()?.finalUrl);
      const own = this.#ownScreens()[/^(?:\/fenwa)?\/(\w+)(?:$|\?)/.exec(address)?.[1] ?? ''];
      // Read `trail` even if `own` replaces it: the layout sets it on opening, and this effect must
      // then run again, to label the new `main`.
      const trail = this.trail();
      const names = own ? [own] : trail;
      page.title = [...new Set([...names, config.getConfigValue('env')?.appName])]
        .filter(Boolean)
        .join(' · ');
      page.querySelector('main')?.setAttribute('aria-label', names.find(Boolean) ?? '');
    });
  }
}
