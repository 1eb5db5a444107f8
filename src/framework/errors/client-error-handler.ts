import { ErrorHandler, inject, Injectable, Injector } from '@angular/core';
import { isMissingCode, MissingCode } from './missing-code';

/** Angular's own, but for code that did not come: that is told to the user, and is no mistake to report. */
@Injectable()
export class ClientErrorHandler extends ErrorHandler {
  // Angular makes the handler before anything else, so what this needs comes later.
  readonly #injector = inject(Injector);

  override handleError(error: unknown): void {
    if (isMissingCode(error)) void this.#injector.get(MissingCode).tell();
    else super.handleError(error);
  }
}
