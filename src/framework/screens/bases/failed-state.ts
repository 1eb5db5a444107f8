import { ErrorHandler, inject, signal } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { ReadFailure } from '@core/http/read-failure';
import type { ViewConfig } from '@framework/view-config/view-config';
import { UNREACHABLE_TEXTS } from '@core/http/api-response';

/** No answer, or a gateway's word that the server behind it is down. */
const UNREACHABLE = [0, 502, 503, 504];

/** Whether a screen has failed to load, and what it says then. Needs an injection context. */
export class FailedState {
  readonly #errors = inject(ErrorHandler);
  readonly #failure = signal<unknown>(undefined);

  readonly error = signal(false);
  /** For a screen that has no words of its own. */
  readonly unreadText = ownTexts({
    pt: 'Não foi possível ler estes dados.',
    en: 'This could not be read.',
  });
  readonly #mistakeText = ownTexts({ pt: 'Ocorreu um erro.', en: 'Something went wrong.' });
  readonly #unreachableText = ownTexts(UNREACHABLE_TEXTS);

  /** Anything but a reader's own failure is a mistake in the code, and goes to the error handler. */
  fail(failure: unknown): void {
    this.#failure.set(failure);
    this.error.set(true);
    if (this.isMistake()) this.#errors.handleError(failure);
  }

  isMistake(): boolean {
    const failure = this.#failure();
    return failure !== undefined && !(failure instanceof ReadFailure);
  }

  /** The view's `error` label, else a silent server, else `fallback`. None is true of a mistake in the code. */
  text(view: ViewConfig | undefined, fallback: string): string {
    if (this.isMistake()) return this.#mistakeText();
    const failure = this.#failure();
    const status = failure instanceof ReadFailure ? failure.reply?.httpStatus : undefined;
    if (status !== undefined && UNREACHABLE.includes(status))
      return view?.view['error']?.label?.trim() || this.#unreachableText();
    // A screen's own words need the names in its view. Without that, the general words serve.
    return view ? view.view['error']?.label?.trim() || fallback : this.unreadText();
  }
}
