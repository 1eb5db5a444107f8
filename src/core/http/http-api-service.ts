import { HttpClient, HttpErrorResponse, HttpResponse, type HttpEvent } from '@angular/common/http';
import { DOCUMENT, inject, Injectable } from '@angular/core';
import {
  catchError,
  defer,
  finalize,
  from,
  identity,
  map,
  mergeMap,
  of,
  Subject,
  type Observable,
} from 'rxjs';
import { ConfigService } from '../config/config-service';
import { ownTexts } from '../config/own-texts';
import { isRecord } from '../is-record';
import { NOT_ACCEPTED, tellsLostSession } from '../lost-session';
import { LONG_MESSAGE_MS, MessageBar } from '../message-bar/message-bar';
import { UserSession } from '../user-session';
import {
  UNREACHABLE_TEXTS,
  isOwn,
  tellsUnreachable,
  whenUnreadable,
  HTTP_FAILURE,
  OTHER_FAILURE,
  OUTDATED,
  type ApiResponse,
  type QueryParams,
  type RequestInfo,
  type ReadRequestOptions,
  type RequestOptions,
} from './api-response';
import { injectAskAgain } from './ask-again';
import { describeError } from './describe-error';
import { flattenMessage } from './flatten-message';
import { sendInTime } from './time-limit';
import { Writes } from './writes';

/**
 * HTTP statuses of a proxy that lost the server during a request, or gave up waiting for it. The
 * server may still have done what was requested.
 */
const LOST_BEHIND_GATEWAY = [502, 504];
const TOO_LARGE = 413;
/** HTTP statuses that the server or its gateway returns after a failure or during a restart. */
const SERVER_FAILURES = [404, 500, 502, 503, 504];

type ReadArguments = [path: string, params: QueryParams, options?: ReadRequestOptions];

/**
 * Calls to the HR server go through this service, except a few, mostly of the start-up and the
 * sign-in. Each emits one reply and never errors. After a failure the user has already been
 * informed, unless the call is `quiet`, or is a read that began while the page was hidden and didn't
 * reach the server.
 */
@Injectable({ providedIn: 'root' })
export class HttpApiService {
  readonly #http = inject(HttpClient);
  readonly #config = inject(ConfigService);
  readonly #bar = inject(MessageBar);
  readonly #page = inject(DOCUMENT);
  readonly #userSession = inject(UserSession);
  readonly #writes = inject(Writes);
  readonly #askAgain = injectAskAgain();
  readonly #sessionLost = new Subject<true>();
  readonly #notAccepted = ownTexts(NOT_ACCEPTED);
  readonly #texts = ownTexts({
    pt: {
      unreachable: UNREACHABLE_TEXTS.pt,
      unanswered:
        'Não foi possível contactar o servidor, mas o pedido pode ter chegado. Verifique antes de o enviar de novo.',
      unreadable: 'Não foi possível carregar os dados. Tente mais tarde.',
      tooLarge: 'O ficheiro é demasiado grande para o servidor.',
      failed: (code: number) =>
        `Não foi possível concluir a operação (erro ${code}). Tente mais tarde.`,
    },
    en: {
      unreachable: UNREACHABLE_TEXTS.en,
      unanswered:
        'The server could not be reached, but the request may have arrived. Check before sending it again.',
      unreadable: "The data couldn't be loaded. Try again later.",
      tooLarge: 'The file is too large for the server.',
      failed: (code) => `This couldn't be completed (error ${code}). Try again later.`,
    },
  });

  /**
   * Whether `ErrorsService` already sends console errors as error reports. Until then, the message
   * bar shows failures.
   */
  reportsErrors = false;
  /**
   * Pending during a switch of identity, and while `SessionHold` waits for the user to sign in
   * again. Until this promise settles, only the sign-in's own calls are sent.
   */
  pause?: Promise<unknown>;
  /**
   * `SessionHold` sets this when the user returns after some minutes. A sign-in resets it, and so
   * does the next successful read, which proves that the session still works.
   */
  isSessionInDoubt = false;
  /**
   * `ChangedElsewhere` sets this, to remember what screens read, and check later whether it has
   * changed.
   */
  followRead: <T extends ApiResponse>(
    reply: Observable<T>,
    ...request: ReadArguments
  ) => Observable<T> = identity;
  #isWanted?: Promise<boolean>;

  /**
   * Runs `ask` before it's certain that its data is needed. Requests that `ask` makes synchronously
   * are sent at once, but their replies wait until `isWanted` resolves. If that gives `false`, no
   * failure is shown.
   */
  askAhead(isWanted: Promise<boolean>, ask: () => void): void {
    const outer = this.#isWanted;
    this.#isWanted = isWanted;
    try {
      ask();
    } finally {
      this.#isWanted = outer;
    }
  }

  /**
   * Reads data for a screen. Repeats the request if no reply comes, and lets `ChangedElsewhere`
   * check later whether the data has changed. For data that all screens share, use `get` with
   * `{ write: false }`, which only repeats the request. A plain `get` is sent once, since it may
   * change something.
   */
  read<T = unknown>(path: string, params: QueryParams = {}, options?: ReadRequestOptions) {
    const reply = this.get<T>(path, params, { ...options, write: false });
    return this.followRead(reply, path, params, options);
  }

  get<T = unknown>(path: string, params: QueryParams = {}, options?: RequestOptions) {
    return this.#sendQuery<T>('GET', path, params, options);
  }

  delete<T = unknown>(path: string, params: QueryParams = {}, options?: RequestOptions) {
    return this.#sendQuery<T>('DELETE', path, params, options);
  }

  post<T = unknown>(path: string, body: unknown, options?: RequestOptions) {
    return this.#sendBody<T>('POST', path, body, options);
  }

  put<T = unknown>(path: string, body: unknown, options?: RequestOptions) {
    return this.#sendBody<T>('PUT', path, body, options);
  }

  /**
   * Shows a failure. If `reportsErrors` is true and `api` is configured, an error (a status below
   * 0) becomes an error report instead, unless the server is unreachable or has failed.
   */
  handleErrorMessage(
    message: unknown,
    request: RequestInfo | null | undefined,
    status: number,
    id?: ApiResponse['id'],
  ): void {
    const text = flattenMessage(message);
    const isServerAway = tellsUnreachable(text) || this.tellsServerFailure(text);
    if (status < 0 && !this.#config.isDevelopmentMode() && this.#config.getConfigValue('api')) {
      const error = new Error(text);
      error.name = text.includes('ORA-') ? 'OracleError' : 'HttpError';
      error.stack = this.errorToStack(text, request, status);
      console.error(text, error);
      const isToldByReport = this.reportsErrors && !isServerAway;
      // URLs that end in "/login" belong to the session check, which fails silently, and to the
      // sign-in, whose form shows its own message.
      if (isToldByReport || request?.url?.endsWith('/login')) return;
    }
    // After a lost write the screen reads again. If that fails too, its "try again" must not
    // replace the warning about the write, or the user might send that twice.
    if (isServerAway && this.#bar.shows(this.#texts().unanswered)) return;
    if (!tellsLostSession(text)) this.#bar.show({ message: text, status });
    this.#signalLostSession(status, id);
  }

  handleSuccessMessage(message: unknown): void {
    this.#bar.show({ message: flattenMessage(message), status: 1 });
  }

  /**
   * Whether this is the warning that a write may have arrived. It must stay in the message bar
   * even when an error report's number shows there.
   */
  warnsOfArrival(text: string): boolean {
    return text === this.#texts().unanswered;
  }

  /** Whether this is the message for a failure of the server. That needs no error report. */
  tellsServerFailure(text: string): boolean {
    return SERVER_FAILURES.some((code) => text === this.#texts().failed(code));
  }

  getHttpServer(): string {
    return this.#config.getConfigValue('server') ?? '';
  }

  /**
   * Emits when a reply's envelope says that the current session is gone, before the caller sees
   * that reply. HTTP 401 doesn't count.
   */
  getUnauthorizedObs(): Observable<true> {
    return this.#sessionLost.asObservable();
  }

  handleResponse(reply: unknown): ApiResponse {
    if (reply instanceof HttpResponse) return replyWithoutEnvelope(2, reply.body);
    return readEnvelope(reply) ?? replyWithoutEnvelope(3, reply);
  }

  handleError(failure: unknown): ApiResponse {
    if (failure instanceof HttpErrorResponse) {
      const { status: httpStatus } = failure;
      return { status: HTTP_FAILURE, message: [this.#explain(failure)], httpStatus };
    }
    return readEnvelope(failure) ?? { status: OTHER_FAILURE, message: toList(failure) };
  }

  /**
   * Repeats the key for each item of a list. `undefined` is sent as the text "undefined", so pass
   * "" for an empty value.
   */
  toUrlParams(params: QueryParams): string {
    if (Array.isArray(params)) return params.map((record) => this.toUrlParams(record)).join('&');
    const piece = (key: string, value: unknown) =>
      `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`;
    return Object.entries(params)
      .map(([key, value]) =>
        toList(value)
          .map((item) => piece(key, item))
          .join('&'),
      )
      .join('&');
  }

  handleUrlParams(address: string): string {
    const { client, env, locale } = this.#config.getConfig();
    // The replacements are functions, since "$" in a replacement text is special.
    return address
      .replace('{client}', () => String(client))
      .replace('{source}', () => String(env?.source))
      .replace('{lang}', () => String(locale));
  }

  errorToStack(text: string, request: RequestInfo | null | undefined, status: number): string {
    return describeError(text, request, status);
  }

  /** The full URL of a path. Some paths already begin with the server's address, such as "/hr/". */
  addressOf(path: string): string {
    const server = this.getHttpServer();
    const isWhole = path.includes('://') || (server && path.startsWith(server));
    return this.handleUrlParams((isWhole ? '' : server) + path);
  }

  #sendQuery<T>(method: string, path: string, params: QueryParams, options?: RequestOptions) {
    const url = this.addressOf(path);
    const query = this.toUrlParams(params);
    const data = query && (url.includes('?') ? '&' : '?') + query;
    return this.#send<T>({ url, method, data, options }, url + data);
  }

  #sendBody<T>(method: string, path: string, data: unknown, options?: RequestOptions) {
    const url = this.addressOf(path);
    return this.#send<T>({ url, method, data, options }, url, data);
  }

  #send<T>(request: RequestInfo & { method: string }, address: string, body?: unknown) {
    const { quiet, ...options } = request.options ?? {};
    let isInBackground: boolean;
    let isOutdated: () => boolean;
    let isWanted: Promise<boolean> | undefined;
    let pause: Promise<unknown> | undefined;
    let endWrite: ((reply?: ApiResponse) => void) | undefined;
    return defer(() => {
      // The user waits for a download, and nothing repeats it when they return.
      const isDownload = options.responseType === 'blob';
      isInBackground = options.write === false && !isDownload && this.#page.hidden;
      isOutdated = this.#userSession.watch();
      endWrite = options.write === true ? this.#writes.begin() : undefined;
      isWanted = this.#isWanted;
      pause = this.pause;
      const askAgain =
        options.write === false ? this.#askAgain<HttpEvent<unknown>>(isOutdated) : identity;
      const send = () => sendInTime(this.#http, request.method, address, body, options, askAgain);
      if (!pause || address.includes('/auth/')) return send();
      return from(pause).pipe(mergeMap(() => (isOutdated() ? of(undefined) : send())));
    }).pipe(
      mergeMap((reply: unknown) => (isJsonFile(reply) ? failureIn(reply) : of(reply))),
      map((reply) => (isFailure(reply) ? this.handleError(reply) : this.handleResponse(reply))),
      catchError((failure) => of(this.handleError(failure))),
      mergeMap((reply) =>
        isWanted ? isWanted.then((wanted) => ({ reply, wanted })) : of({ reply, wanted: true }),
      ),
      map(({ reply, wanted }) => {
        if (isOutdated()) return OUTDATED;
        // 0 is no reply at all. A failure with a success status is a reply that isn't JSON, such as
        // a proxy's error page.
        const { httpStatus = NaN } = reply;
        const isUnanswered = httpStatus < 300 || LOST_BEHIND_GATEWAY.includes(httpStatus);
        const mayHaveArrived = !!options.write && isUnanswered;
        if (mayHaveArrived) reply.message = [this.#texts().unanswered];
        const isLost = reply.status === 0 && reply.id === 401;
        // The start-up's reads (`heavy: false`) prove nothing, since some need no session.
        const needsSession = options.write === false && options.heavy !== false;
        if (needsSession && reply.status > 0 && !reply.withoutEnvelope)
          this.isSessionInDoubt = false;
        // If the session was lost or switched after this request was sent, the reply isn't about
        // the current session.
        const isFormer = isLost && pause !== this.pause;
        // `SessionHold` asks the user to repeat refused writes, except "unseen" ones and those of
        // an earlier session. For these, ask in this message.
        const isUntold = isFormer ? !!options.write : options.write === 'unseen';
        if (isLost && isUntold) reply.message = [this.#notAccepted()];
        const id = isFormer ? undefined : reply.id;
        // The user isn't there. When they look at the page, the server may be back.
        const isPast = isInBackground && !isOwn(reply);
        if (quiet || !wanted || isPast) this.#signalLostSession(reply.status, id);
        else this.#tell(reply, id, request, mayHaveArrived);
        // End the write only after signalling a lost session: `SessionHold` keeps the screen open
        // if a write is still under way.
        endWrite?.(reply);
        return reply as ApiResponse<T>;
      }),
      finalize(() => endWrite?.()),
    );
  }

  #tell(
    reply: ApiResponse,
    id: ApiResponse['id'],
    request: RequestInfo,
    mayHaveArrived: boolean,
  ): void {
    const { message, status } = reply;
    if (status > 0) {
      const tell = () => this.handleErrorMessage(this.#texts().unreadable, request, OTHER_FAILURE);
      return whenUnreadable(reply, tell);
    }
    // The user can fix this, so show it and don't report it.
    if (reply.httpStatus === TOO_LARGE) return this.handleErrorMessage(message, request, 0);
    this.handleErrorMessage(message, request, status, id);
    // Show this even if the failure was reported: a user who sends the write again without checking
    // could store it twice.
    if (mayHaveArrived)
      this.#bar.show({ message: flattenMessage(message), status }, LONG_MESSAGE_MS);
  }

  #signalLostSession(status: number, id: ApiResponse['id']): void {
    if (status === 0 && id === 401) this.#sessionLost.next(true);
  }

  #explain({ status, error }: HttpErrorResponse): string {
    if (error instanceof ErrorEvent && error.message) return error.message;
    const { unreachable, unreadable, tooLarge, failed } = this.#texts();
    if (status === 0) return unreachable;
    if (status === TOO_LARGE) return tooLarge;
    return status < 300 ? unreadable : failed(status);
  }
}

function replyWithoutEnvelope(status: number, reply: unknown): ApiResponse {
  return {
    status,
    message: toList(reply),
    withoutEnvelope: Array.isArray(reply) ? 'list' : 'single',
  };
}

function toList(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [value];
}

function isFailure(reply: unknown): boolean {
  return isRecord(reply) && parseInt(String(reply['status']), 10) <= 0;
}

function readEnvelope(reply: unknown): ApiResponse | undefined {
  if (!isRecord(reply) || reply['status'] === undefined) return undefined;
  const list = reply['mensagem'] ?? ('statusText' in reply ? undefined : reply['message']);
  const status = parseInt(String(reply['status']), 10);
  if (list === undefined || Number.isNaN(status)) return undefined;
  return { id: reply['id'] as ApiResponse['id'], status, message: toList(list) };
}

function isJsonFile(reply: unknown): reply is Blob {
  return reply instanceof Blob && reply.type.includes('json');
}

/** A refused download arrives as a file too, and must not be saved as the document. */
async function failureIn(file: Blob): Promise<unknown> {
  try {
    const content: unknown = JSON.parse(await file.text());
    return readEnvelope(content) && isFailure(content) ? content : file;
  } catch {
    return file;
  }
}
