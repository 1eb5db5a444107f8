import { DOCUMENT, inject, Injectable } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { MessageBar } from '@core/message-bar/message-bar';
import { UnsavedForms } from '@core/unsaved-forms';

/** The browsers' messages if the file of an `import()`, or one that it needs, can't be loaded. */
const NOT_IMPORTED = /dynamically imported module|importing a module script|valid javascript mime/i;
/** Angular's error code for a `@defer` block whose code can't be loaded. */
const NOT_DEFERRED = -750;
const SHOWN_FOR = 60_000;

export function isMissingCode(error: unknown): boolean {
  const { code, message } = (error ?? {}) as { code?: number; message?: string };
  return code === NOT_DEFERRED || NOT_IMPORTED.test(message ?? '');
}

/**
 * Informs the user that a part of the client's code can't be loaded. Mostly this is because a new
 * version has replaced the running one on the server. Browsers remember some of these failures, so
 * only a reload helps.
 */
@Injectable({ providedIn: 'root' })
export class MissingCode {
  readonly #bar = inject(MessageBar);
  readonly #page = inject(DOCUMENT);
  readonly #unsaved = inject(UnsavedForms);
  readonly #texts = ownTexts({
    pt: {
      updated: 'Há uma nova versão da aplicação. Recarregue a página para continuar.',
      failed: 'Não foi possível abrir este ecrã. Verifique a ligação e volte a carregar a página.',
      reload: 'Recarregar',
    },
    en: {
      updated: 'There is a new version of the application. Reload the page to continue.',
      failed: 'This screen could not be opened. Check the connection and reload the page.',
      reload: 'Reload',
    },
  });
  /** The route that the user wanted to open. */
  #wanted?: string;

  async tell(wanted?: string): Promise<void> {
    this.#wanted = wanted;
    const isUpdated = await this.#isUpdated();
    const { updated, failed, reload } = this.#texts();
    this.#bar.showBelowSuccess(
      {
        message: isUpdated ? updated : failed,
        status: 0,
        action: { label: reload, event: () => this.#reload() },
      },
      SHOWN_FOR,
    );
  }

  /**
   * Whether the server has a new version: its page then contains another script. `cache: 'reload'`
   * also updates the browser's cache, so that a reload gets the new page.
   */
  async #isUpdated(): Promise<boolean> {
    const { pathname, search } = this.#page.location;
    const script = this.#page.querySelector('script[type=module][src]')?.getAttribute('src');
    try {
      const reply = await fetch(pathname + search, { cache: 'reload' });
      return reply.ok && !!script && !(await reply.text()).includes(script);
    } catch {
      return false;
    }
  }

  async #reload(): Promise<void> {
    if (!(await this.#unsaved.mayLeave())) return;
    // Otherwise the browser would ask about the same changes once more.
    this.#unsaved.removeAll();
    // Don't set `location.hash`: the running version would go there before the reload.
    if (this.#wanted) history.pushState(null, '', `#${this.#wanted}`);
    this.#page.location.reload();
  }
}
