import { DOCUMENT, inject, Injectable } from '@angular/core';
import { withHourStamp } from '@core/hour-stamp';

const DEFAULT_THEME = 'kelbrant-theme';

/** Swaps the organisation's stylesheet while the client runs. */
@Injectable({ providedIn: 'root' })
export class ThemeService {
  readonly #document = inject(DOCUMENT);
  #theme?: string;
  #link?: HTMLLinkElement;

  init(name?: string): void {
    this.#load(name || DEFAULT_THEME);
  }

  setTheme(name?: string): void {
    const theme = name || DEFAULT_THEME;
    if (theme !== this.#theme) this.#load(theme);
  }

  #load(theme: string): void {
    const link = this.#document.createElement('link');
    link.rel = 'stylesheet';
    link.type = 'text/css';
    link.href = withHourStamp(`assets/themes/${encodeURIComponent(theme)}.css`);
    this.#document.head.append(link);
    // Until the new stylesheet has loaded, the default colours of styles.scss apply.
    this.#link?.remove();
    this.#link = link;
    this.#theme = theme;
  }
}
