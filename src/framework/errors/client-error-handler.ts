import { ErrorHandler, inject, Injectable, Injector } from '@angular/core';
import { isMissingCode, MissingCode } from './missing-code';

/**
 * Angular's own handler, except for a file of code that could not be fetched: the user is told of
 * that, and nothing is reported.
 */
@Injectable()
export class ClientErrorHandler extends ErrorHandler {
  // Angular makes the handler before anything else, so what this needs comes later.
  readonly #injector = inject(Injector);

  override handleError(error: unknown): void {
    if (isMissingCode(error)) void this.#injector.get(MissingCode).tell();
    else super.handleError(error);
  }
}
