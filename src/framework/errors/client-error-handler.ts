import { ErrorHandler, inject, Injectable, Injector } from '@angular/core';
import { isMissingCode, MissingCode } from './missing-code';

/**
 * Handles errors as Angular does, except if a part of the client's code can't be loaded: the user
 * then gets a message, and no error is reported.
 */
@Injectable()
export class ClientErrorHandler extends ErrorHandler {
  // Angular creates this before all other services, so inject them only when they're needed.
  readonly #injector = inject(Injector);

  override handleError(error: unknown): void {
    if (isMissingCode(error)) void this.#injector.get(MissingCode).tell();
    else super.handleError(error);
  }
}
