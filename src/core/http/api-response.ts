import { HttpHeaders, type HttpContext, type HttpParams } from '@angular/common/http';

/**
 * The result of every server call. `status` says how the call ended:
 * - Above 0: a success. The client itself sets 2 if `observe` is `'response'`, and 3 for a reply
 *   without envelope.
 * - 0: a warning, such as a refusal.
 * - Below 0: an error. -2 is an HTTP failure, and -3 any other that the server didn't report
 *   itself.
 *
 * After a failure `message` mostly contains texts, whatever `T` says, so check the status first.
 */
export interface ApiResponse<T = unknown> {
  id?: number | string;
  status: number;
  message: T[];
  /** With status -2: the HTTP status, 0 if no reply came. */
  httpStatus?: number;
  /** The signed-in person or the server has changed since the request, so its reply is dropped. */
  outdated?: true;
  /**
   * Set if the reply had no envelope: it was a list or a single value. Its `status` is then above 0
   * even if it came from a gateway, such as `{"error":"Bad gateway"}`.
   */
  withoutEnvelope?: 'list' | 'single';
}

declare const GOOD: unique symbol;

/** A successful reply, whose list contains the requested data. */
export interface GoodReply<T> extends ApiResponse<T> {
  message: T[];
  /** Only `isGood` gives this type, so that no failed reply passes for a good one. */
  readonly [GOOD]: true;
}

export const HTTP_FAILURE = -2;
export const OTHER_FAILURE = -3;
export const OUTDATED: ApiResponse<never> = { status: OTHER_FAILURE, message: [], outdated: true };

/** Whether the call succeeded. Check this first: only then does `message` have its type. */
export function isGood<T = Record<string, unknown>>(reply: ApiResponse): reply is GoodReply<T> {
  return reply.status > 0;
}

/** The server has refused the call. A lost session has status 0 as well, but isn't a refusal. */
export function isRefusal({ status, id }: ApiResponse): boolean {
  return status === 0 && id !== 401;
}

/** The server says that there is no session: in its envelope, or as HTTP 401 or 403. */
export function knowsNoSession({ id, httpStatus = 0 }: ApiResponse): boolean {
  return id === 401 || [401, 403].includes(httpStatus);
}

/**
 * The HR server itself has replied. HTTP errors other than 401 and 403, and replies without
 * envelope, may come from a gateway while the server is down or starting.
 */
export function isOwn(reply: ApiResponse): boolean {
  const isAnswer = reply.httpStatus === undefined && reply.status !== OTHER_FAILURE;
  return knowsNoSession(reply) || (isAnswer && !reply.withoutEnvelope);
}

export const UNREACHABLE_TEXTS = {
  pt: 'Não foi possível contactar o servidor. Verifique a ligação e tente de novo.',
  en: 'The server could not be reached. Check the connection and try again.',
};

/**
 * Whether this is the message for an unreachable server. It says what to do, so it shows without an
 * error report's number.
 */
export const tellsUnreachable = (text: string) => Object.values(UNREACHABLE_TEXTS).includes(text);

export const UNCONFIRMED_TEXTS = {
  pt: 'Não foi possível confirmar se ficou registado. Verifique antes de repetir.',
  en: "We couldn't confirm your request. Check before you try again.",
};

const tellers = new WeakMap<ApiResponse, () => void>();

/**
 * `HttpApiService` registers here how to inform the user if a successful reply can't be read. Only
 * the code that reads the reply finds that out: it then calls `tellUnreadable`.
 */
export function whenUnreadable(reply: ApiResponse, tell: () => void): void {
  tellers.set(reply, tell);
}

export function tellUnreadable(reply: ApiResponse): void {
  tellers.get(reply)?.();
  tellers.delete(reply);
}

/** The request that an error report describes. */
export interface RequestInfo {
  url?: string;
  method?: string;
  data?: unknown;
  options?: RequestOptions;
}

export class HttpOptions {
  constructor(
    public headers = new HttpHeaders({ 'Content-Type': 'application/x-www-form-urlencoded' }),
    public observe?: 'body' | 'response',
    public params?: HttpParams,
    public reportProgress?: boolean,
    public responseType?: 'arraybuffer' | 'blob' | 'json' | 'text',
    public withCredentials?: boolean,
  ) {}
}

export interface RequestOptions extends Partial<HttpOptions> {
  context?: HttpContext;
  /** Doesn't show or report a failure: the caller does that. A lost session is still signalled. */
  quiet?: boolean;
  /**
   * - `true`: the call changes data, whatever its HTTP method. It may take two minutes instead of
   *   one. If no readable reply comes, the user is warned that it may have arrived.
   * - `false`: the call only reads. It's repeated if no reply comes.
   * - `'unseen'`: like `true`, but no screen reads again afterwards, since none shows what has
   *   changed, such as a preference.
   */
  write?: boolean | 'unseen';
  /**
   * The time limit. Writes and files always have two minutes.
   * - `true`: two minutes.
   * - `false`: 20 seconds, since the app's start-up or the sign-in waits for the reply. Also,
   *   `ChangedElsewhere` then doesn't check this data for changes.
   * - By default: one minute.
   */
  heavy?: boolean;
}

export type ReadRequestOptions = RequestOptions & { write?: false };

export type QueryParams = object | object[];
