import { ErrorHandler, inject, signal } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { ReadFailure } from '@core/http/read-failure';
import type { ViewConfig } from '@framework/view-config/view-config';
import { UNREACHABLE_TEXTS } from '@core/http/api-response';

/** The HTTP statuses for "no response" (0) and for a gateway that can't reach the server. */
const UNREACHABLE = [0, 502, 503, 504];

/** Whether a screen has failed to load, and its error text. Needs an injection context. */
export class FailedState {
  readonly #errors = inject(ErrorHandler);
  readonly #failure = signal<unknown>(undefined);

  readonly error = signal(false);
  /** The error text for a screen that has none of its own. */
  readonly readFailedText = ownTexts({
    pt: 'Não foi possível carregar estes dados.',
    en: "This information couldn't be loaded.",
  });
  readonly #mistakeText = ownTexts({ pt: 'Ocorreu um erro.', en: 'Something went wrong.' });
  readonly #unreachableText = ownTexts(UNREACHABLE_TEXTS);

  /**
   * Shows the error text. A `failure` that is neither `undefined` nor a `ReadFailure` is a mistake
   * in the code, and also goes to the error handler.
   */
  fail(failure: unknown): void {
    this.#failure.set(failure);
    this.error.set(true);
    if (this.isMistake()) this.#errors.handleError(failure);
  }

  isMistake(): boolean {
    const failure = this.#failure();
    return failure !== undefined && !(failure instanceof ReadFailure);
  }

  /**
   * The error text. The first of these that applies: the text for a mistake in the code, the view's
   * `error` label, the text for an unreachable server, `fallback`.
   */
  text(view: ViewConfig | undefined, fallback: string): string {
    if (this.isMistake()) return this.#mistakeText();
    const failure = this.#failure();
    const status = failure instanceof ReadFailure ? failure.reply?.httpStatus : undefined;
    if (status !== undefined && UNREACHABLE.includes(status))
      return view?.view['error']?.label?.trim() || this.#unreachableText();
    // `fallback` may contain labels of the view, so without a view the general text shows.
    return view ? view.view['error']?.label?.trim() || fallback : this.readFailedText();
  }
}
