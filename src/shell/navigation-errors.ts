import { Location } from '@angular/common';
import { ErrorHandler, inject } from '@angular/core';
import { RedirectCommand, Router, type NavigationError } from '@angular/router';
import { ownTexts } from '@core/config/own-texts';
import { LONG_MESSAGE_MS, MessageBar } from '@core/message-bar/message-bar';
import { isMissingCode, MissingCode } from '@framework/errors/missing-code';

/** Angular's code for an address that no route serves. */
const NO_SUCH_ADDRESS = 4002;

/** The router's addresses while no screen is open, or only the welcome screen. */
const NO_SCREEN = ['/', '/welcome'];

/**
 * Keeps the current screen open after a failed navigation. Shows an error, for example if an area's
 * code can't be loaded, but not for an address that doesn't exist.
 */
export function tellNavigationError({ error, url }: NavigationError): RedirectCommand | void {
  const address = inject(Location);
  const router = inject(Router);
  // The router restores the previous address by itself, unless the page was opened with this one.
  if (!address.getState()) address.replaceState(router.url);
  if (error?.code === NO_SUCH_ADDRESS) {
    console.warn(`No route serves ${url}`);
    return NO_SCREEN.includes(router.url) ? new RedirectCommand(router.parseUrl('/')) : undefined;
  }
  if (isMissingCode(error)) return void inject(MissingCode).tell(url);
  const text = ownTexts({
    pt: 'Não foi possível abrir este ecrã. Volte a carregar a página.',
    en: 'This screen could not be opened. Reload the page.',
  });
  inject(MessageBar).show({ message: text(), status: -1 }, LONG_MESSAGE_MS);
  inject(ErrorHandler).handleError(error);
}
