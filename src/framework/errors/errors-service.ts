import { DOCUMENT, inject, Injectable, untracked } from '@angular/core';
import type { Observable } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ConfigService } from '@core/config/config-service';
import { tellsUnreachable, type ApiResponse } from '@core/http/api-response';
import { flattenMessage } from '@core/http/flatten-message';
import { HttpApiService } from '@core/http/http-api-service';
import { tellsLostSession } from '@core/lost-session';
import { MessageBar } from '@core/message-bar/message-bar';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import type { ErrorReport } from './error-report';

/** If the error wraps a rejected promise, `rejection` is the promise's reason. */
type Failure = Error & { rejection?: Partial<Error> };

const REPORTS = 'errors/{client}/{source}/{lang}';
const SHOWN_FOR = 8000;
const ECHOES_FOR = 30_000;
/** What Angular's error handler writes before an error that nobody caught. */
const UNCAUGHT = 'ERROR';
/** The sign-in form shows its own error, such as "wrong password". A report must not hide it. */
const SIGN_IN_CALL = /with Url \S+\/login\s+with Method POST/;

/** In production, sends the client's errors to the server, and shows the reports' numbers. */
@Injectable({ providedIn: 'root' })
export class ErrorsService {
  readonly #config = inject(ConfigService);
  readonly #http = inject(HttpApiService);
  readonly #auth = inject(AuthService);
  readonly #toolbar = inject(ToolbarService);
  readonly #bar = inject(MessageBar);
  readonly #document = inject(DOCUMENT);
  readonly #lastSeen = new Map<string | undefined, number>();

  /** Runs at start-up. Replaces `console.error` once the menu has loaded, to report errors. */
  registerErrors(): void {
    this.#toolbar.loadStateChange().subscribe((loaded) => {
      const { services, server, api } = this.#config.getConfig();
      const base = services === 'node' ? server : api;
      if (!loaded || !base || this.#config.isDevelopmentMode()) return;
      console.error = this.#hook;
      this.#http.reportsErrors = true;
    });
  }

  set(report: ErrorReport): void {
    // Quiet, since otherwise a report that can't be sent would cause another report, without end.
    // Not marked as a write, which would warn the user that their data "may have arrived".
    this.#http
      .post(this.#config.restPath(`${REPORTS}/value`), report, { quiet: true })
      .subscribe(({ status, id, message }) => {
        if (SIGN_IN_CALL.test(report.stack) || tellsUnreachable(report.message)) return;
        const warning = this.#http.warnsOfArrival(report.message) ? report.message : '';
        // If the server gives the report no number, show the error's own message.
        this.#bar.showReport(
          status > 0
            ? { message: id ? warning : report.message, errorId: id, status: -1 }
            : { message: warning || flattenMessage(message), status },
          SHOWN_FOR,
        );
      });
  }

  /** Deletes several reports, all reports of a type, or a single one. */
  del(ids?: number | string | (number | string)[], type = ''): Observable<ApiResponse> {
    const path = this.#config.restPath(REPORTS);
    if (Array.isArray(ids) && ids.length > 1)
      return this.#http.post(path, { ids }, { write: true });
    return this.#http.delete(path, type ? { type } : { id: ids }, { write: true });
  }

  /** Replaces `console.error`. Angular and `HttpApiService` pass the error as second argument. */
  readonly #hook = (label?: unknown, error?: unknown): void => {
    if (!(error instanceof Error) || (label === UNCAUGHT && this.#isEcho(error))) return;
    untracked(() => {
      const report = this.#describe(error);
      const { message } = report;
      if (!this.#http.tellsServerFailure(message) && !tellsLostSession(message)) this.set(report);
    });
  };

  /**
   * Whether the same error occurred a short time ago. If a screen fails while rendering,
   * showing the report's number renders it again: without this check, that would never end.
   */
  #isEcho({ stack }: Error): boolean {
    const before = this.#lastSeen.get(stack) ?? -Infinity;
    this.#lastSeen.set(stack, Date.now());
    return Date.now() - before < ECHOES_FOR;
  }

  #describe(error: Failure): ErrorReport {
    const stack = error.rejection?.stack ?? error.stack ?? '';
    const app = this.#toolbar.getAppInfo();
    return {
      message: error.rejection?.message ?? error.message,
      stack: `${stack}\n\nError occurred at ${new Date().toISOString()}`,
      location: this.#toolbar.getHeaderLocation().at(-1)?.route ?? '/',
      app: `${app?.name} v${app?.version}`,
      schema: this.#config.getConfigValue('schema') ?? '',
      origin: this.#document.location.origin,
      type: errorType(error.name, stack),
      agent: navigator.userAgent,
      user: String(this.#auth.getAuthUser().userId),
    };
  }
}

function errorType(name: string, stack: string): string {
  const at = stack.indexOf('Error:');
  if (at < 1 || !name) return 'UnknownError';
  return name === 'Error' ? stack.slice(0, at + 'Error'.length) : name;
}
