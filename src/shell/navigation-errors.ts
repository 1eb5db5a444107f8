import { Location } from '@angular/common';
import { ErrorHandler, inject } from '@angular/core';
import { Router, type NavigationError } from '@angular/router';
import { ownTexts } from '@core/config/own-texts';
import { LONG_MESSAGE_MS, MessageBar } from '@core/message-bar/message-bar';
import { isMissingCode, MissingCode } from '@framework/errors/missing-code';

/** Angular's code for an address that no route serves. */
const NO_SUCH_ADDRESS = 4002;

/** The current screen stays. Anything but a wrong address, such as an area that won't load, is told. */
export function tellNavigationError({ error, url }: NavigationError): void {
  const address = inject(Location);
  // The router takes back every address but one that was typed.
  if (!address.getState()) address.replaceState(inject(Router).url);
  if (error?.code === NO_SUCH_ADDRESS) return console.warn(`No route serves ${url}`);
  if (isMissingCode(error)) return void inject(MissingCode).tell(url);
  const text = ownTexts({
    pt: 'Não foi possível abrir este ecrã. Volte a carregar a página.',
    en: 'This screen could not be opened. Reload the page.',
  });
  inject(MessageBar).show({ message: text(), status: -1 }, LONG_MESSAGE_MS);
  inject(ErrorHandler).handleError(error);
}
