import { firstValueFrom, isObservable, type Observable } from 'rxjs';
import { isRecord } from '../is-record';
import { isGood, isRefusal, tellUnreadable, type ApiResponse } from './api-response';
import { flattenMessage } from './flatten-message';
import { ReadFailure } from './read-failure';

// Each reader stands twice: `…In` takes a reply, and `read…` waits for a request's.
// All throw a `ReadFailure`, since a failed read must never look like "nothing there".

/** A record as the server sends it. */
export type ServerRow = Record<string, unknown>;

export type ServerRequest = Observable<ApiResponse> | Promise<ApiResponse> | ApiResponse;

/** In place of a key, for a record that has one entry of whatever name, or none. */
export const ONLY_KEY = Symbol('the only key');

type Key = string | typeof ONLY_KEY;

export interface ReadOptions {
  /** What status 0 means for this call. It fails unless said; a lost session always does. */
  refusal?: 'fails' | 'empty';
  /**
   * A good reply without a record counts as one without keys. It fails where that is said: for what a
   * save sends back, or a decision is made on.
   */
  blank?: 'fails';
}

export interface FirstOptions extends ReadOptions {
  /** A record without envelope counts only with one of these keys. */
  known?: readonly string[];
}

export interface RecordOptions extends ReadOptions {
  /** What null or a missing key means. It fails unless said. */
  missing?: 'fails' | 'empty';
}

/** The reply's own record, which is the first item of its list. */
export function firstIn<T = ServerRow>(reply: ApiResponse, options?: FirstOptions): T {
  if (isEmptyByRefusal(reply, options)) return {} as T;
  const [first = ''] = reply.message;
  // The database writes a record without keys as "", or not at all.
  if (first === '' && !reply.bare && options?.blank !== 'fails') return {} as T;
  if (!isRecord(first)) return failRead(reply, 'record');
  const isForeign = reply.bare && options?.known?.every((key) => !(key in first));
  return isForeign ? failRead(reply, 'known key') : (first as T);
}

/** Whatever stands under a key of the reply's record. Without envelope, the key must be there. */
export function valueIn(reply: ApiResponse, key: Key, options?: ReadOptions): unknown {
  if (key !== ONLY_KEY) return firstIn(reply, { ...options, known: [key] })[key];
  const record = firstIn(reply, options);
  const values = Object.values(record);
  return values.length > 1 ? failRead(reply, 'single entry') : values[0];
}

/** The record under a key, where "" is one without fields. */
export function recordIn<T = ServerRow>(reply: ApiResponse, key: Key, options?: RecordOptions): T {
  if (isEmptyByRefusal(reply, options)) return {} as T;
  const value = valueIn(reply, key) ?? (options?.missing === 'empty' ? '' : undefined);
  if (value === '') return {} as T;
  return isRecord(value) ? (value as T) : failRead(reply, key);
}

/** The rows under a key: a list or one record. "", null, {}, [{}] or a missing key is none. */
export function rowsIn<T = ServerRow>(reply: ApiResponse, key: Key, options?: ReadOptions): T[] {
  return asRows<T>(valueIn(reply, key, options)) ?? failRead(reply, key);
}

/** The rows under a key that holds them by id or by day, each with its own key. */
export function keyedRowsIn<T = ServerRow>(
  reply: ApiResponse,
  key: Key,
  options?: ReadOptions,
): [string, T][] {
  const value = valueIn(reply, key, options) ?? '';
  if (asRows(value)?.length === 0) return [];
  const entries = typeof value === 'object' ? Object.entries(value) : undefined;
  return entries?.every(([, row]) => isRecord(row)) ? entries : failRead(reply, key);
}

/** The reply's whole list, where each item is a row. */
export function wholeListIn<T = ServerRow>(reply: ApiResponse, options?: ReadOptions): T[] {
  if (isEmptyByRefusal(reply, options)) return [];
  const { message, bare } = reply;
  if (message.length === 1 && message[0] === '') return [];
  if (bare === 'single') return failRead(reply, 'list');
  return asRows<T>(message) ?? failRead(reply, 'rows');
}

/** The rows in the first item of the reply's list, where the REST families put them. */
export function firstRowsIn<T = ServerRow>(reply: ApiResponse, options?: ReadOptions): T[] {
  if (isEmptyByRefusal(reply, options)) return [];
  return (reply.bare ? undefined : asRows<T>(reply.message[0])) ?? failRead(reply, 'list');
}

/** The rule of `rowsIn`, for rows that lie deeper in a record. Nothing when they are no rows. */
export function asRows<T = ServerRow>(value: unknown): T[] | undefined {
  if (value === '' || value == null) return [];
  const rows: unknown[] = Array.isArray(value) ? value : [value];
  if (!rows.every(isRecord)) return undefined;
  return rows.filter((row) => Object.keys(row).length > 0) as T[];
}

export async function readFirst<T = ServerRow>(request: ServerRequest, options?: FirstOptions) {
  return firstIn<T>(await replyTo(request), options);
}

export async function readValue(request: ServerRequest, key: Key, options?: ReadOptions) {
  return valueIn(await replyTo(request), key, options);
}

export async function readRecord<T = ServerRow>(
  request: ServerRequest,
  key: Key,
  options?: RecordOptions,
) {
  return recordIn<T>(await replyTo(request), key, options);
}

export async function readRows<T = ServerRow>(
  request: ServerRequest,
  key: Key,
  options?: ReadOptions,
) {
  return rowsIn<T>(await replyTo(request), key, options);
}

export async function readWholeList<T = ServerRow>(request: ServerRequest, options?: ReadOptions) {
  return wholeListIn<T>(await replyTo(request), options);
}

/** For a caller that goes on without what could not be read. A mistake in the code still throws. */
export function nothingIfUnread(failure: unknown): undefined {
  if (failure instanceof ReadFailure) return undefined;
  throw failure;
}

export function replyTo(request: ServerRequest): Promise<ApiResponse> {
  return isObservable(request) ? firstValueFrom(request) : Promise.resolve(request);
}

/**
 * Fails a read whose reply lacks `what`. The user is told now, unless the reply itself was a
 * failure: of that they have read already.
 */
export function failRead(reply: ApiResponse, what: Key): never {
  const lacks = `The reply holds no ${what === ONLY_KEY ? 'readable entry' : what}`;
  const failure = new ReadFailure(reply.status > 0 ? lacks : flattenMessage(reply.message), reply);
  // As a text: logged as an error, it would be reported on top of being told.
  console.error('An error occurred', failure.message);
  if (reply.status > 0) tellUnreadable(reply);
  throw failure;
}

function isEmptyByRefusal(reply: ApiResponse, options?: ReadOptions): boolean {
  if (options?.refusal === 'empty' && isRefusal(reply)) return true;
  return isGood(reply) ? false : failRead(reply, 'records');
}
