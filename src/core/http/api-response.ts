import { HttpHeaders, type HttpContext, type HttpParams } from '@angular/common/http';

/**
 * What every server call ends with. Above 0 a success (2 a whole HTTP response, 3 a reply without
 * envelope), 0 a warning, below 0 an error (-2 an HTTP failure, -3 any other).
 * After a failure `message` holds texts, whatever `T` says: ask for the status first.
 */
export interface ApiResponse<T = unknown> {
  id?: number | string;
  status: number;
  message: T[];
  /** With status -2: the HTTP status, 0 without a connection. */
  httpStatus?: number;
  /** The person or the server that was asked has gone: the reply is dropped, and nothing is told. */
  outdated?: true;
  /**
   * The reply had no envelope, and was a list or a single thing. Its status is ours, and says nothing
   * of what the server did: a gateway's `{"error":"Bad gateway"}` comes so too.
   */
  bare?: 'list' | 'single';
}

declare const GOOD: unique symbol;

/** A reply whose list holds what was asked for. */
export interface GoodReply<T> extends ApiResponse<T> {
  message: T[];
  /** Only `isGood` gives this type, so that no failed reply passes for a good one. */
  readonly [GOOD]: true;
}

export const HTTP_FAILURE = -2;
export const OTHER_FAILURE = -3;
export const OUTDATED: ApiResponse<never> = { status: OTHER_FAILURE, message: [], outdated: true };

/** Only after this is `message` more than a list of unknown things. */
export function isGood<T = Record<string, unknown>>(reply: ApiResponse): reply is GoodReply<T> {
  return reply.status > 0;
}

/** The server has understood the call and said no. A lost session has status 0 too, but is none. */
export function isRefusal({ status, id }: ApiResponse): boolean {
  return status === 0 && id !== 401;
}

/** The server's own "no" to whoever has no session there: in its envelope, or as HTTP 401 or 403. */
export function knowsNoSession({ id, httpStatus = 0 }: ApiResponse): boolean {
  return id === 401 || [401, 403].includes(httpStatus);
}

/**
 * The server itself has answered. Any other HTTP error, a foreign page or a document without envelope
 * may as well come from a gateway, while the server is away or starting.
 */
export function isOwn(reply: ApiResponse): boolean {
  const isAnswer = reply.httpStatus === undefined && reply.status !== OTHER_FAILURE;
  return knowsNoSession(reply) || (isAnswer && !reply.bare);
}

/** There was no connection, or no answer in time. */
export function isUnreachable(reply: ApiResponse | undefined): boolean {
  return reply?.httpStatus === 0;
}

export const UNREACHABLE_TEXTS = {
  pt: 'Não foi possível contactar o servidor. Verifique a ligação e tente de novo.',
  en: 'The server could not be reached. Check the connection and try again.',
};

/** For this the user has no number to report, but something to do. */
export const tellsUnreachable = (text: string) => Object.values(UNREACHABLE_TEXTS).includes(text);

export const UNCONFIRMED_TEXTS = {
  pt: 'O servidor não confirmou o pedido. Verifique antes de o enviar de novo.',
  en: 'The server did not confirm the request. Check before sending it again.',
};

const tellers = new WeakMap<ApiResponse, () => void>();

/**
 * `HttpApiService` says here, for each good reply, how to tell the user that it can't be read.
 * Whoever reads the reply is the first to find that out, and calls `tellUnreadable`.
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
  /** For our own interceptors. */
  context?: HttpContext;
  /** A failure is neither shown nor reported: the caller does that. A lost session is still signalled. */
  quiet?: boolean;
  /**
   * The call changes something, whatever its verb. It gets two minutes in place of one, and
   * without an answer the user reads that it may have arrived. With `false` it only reads, and is
   * asked again when it gets none. After an "unseen" one no screen reads again: it changes what
   * none of them shows, such as a preference.
   */
  write?: boolean | 'unseen';
  /** A read that may take two minutes, as a file may. `false`: 20 seconds, for what the start awaits. */
  heavy?: boolean;
}

export type ReadRequestOptions = RequestOptions & { write?: false };

export type QueryParams = object | object[];
