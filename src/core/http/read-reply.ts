import { firstValueFrom, isObservable, type Observable } from 'rxjs';
import { isRecord } from '../is-record';
import { isGood, isRefusal, tellUnreadable, type ApiResponse } from './api-response';
import { flattenMessage } from './flatten-message';
import { ReadFailure } from './read-failure';

// Most readers exist twice: `…In` takes a reply, and `read…` takes a request and waits for its
// reply. If a read fails, they throw a `ReadFailure`, since it must never look like an empty list.

export type ServerRow = Record<string, unknown>;

export type ServerRequest = Observable<ApiResponse> | Promise<ApiResponse> | ApiResponse;

/** Use this instead of a key if the record has at most one entry, whose name doesn't matter. */
export const ONLY_KEY = Symbol('the only key');

type Key = string | typeof ONLY_KEY;

export interface ReadOptions {
  /**
   * What a refusal (status 0) means: a failed read, which is the default, or an empty result. A
   * lost session always fails the read.
   */
  refusal?: 'fails' | 'empty';
  /**
   * By default, a successful envelope without a record is read as an empty record. Use `'fails'`
   * where that would mislead, as for data on which the user decides.
   */
  blank?: 'fails';
}

export interface FirstOptions extends ReadOptions {
  /** A reply without envelope must have one of these keys. */
  known?: readonly string[];
}

export interface RecordOptions extends ReadOptions {
  /** What null or a missing key means. By default the read fails. */
  missing?: 'fails' | 'empty';
}

/** The reply's own record, which is the first item of its list. */
export function firstIn<T = ServerRow>(reply: ApiResponse, options?: FirstOptions): T {
  if (isEmptyByRefusal(reply, options)) return {} as T;
  const [first = ''] = reply.message;
  // The database writes a record without keys as "", or not at all.
  if (first === '' && !reply.withoutEnvelope && options?.blank !== 'fails') return {} as T;
  if (!isRecord(first)) return failRead(reply, 'record');
  const isForeign = reply.withoutEnvelope && options?.known?.every((key) => !(key in first));
  return isForeign ? failRead(reply, 'known key') : (first as T);
}

/** The value of a key in the reply's record. If the reply has no envelope, the key must exist. */
export function valueIn(reply: ApiResponse, key: Key, options?: ReadOptions): unknown {
  if (key !== ONLY_KEY) return firstIn(reply, { ...options, known: [key] })[key];
  const record = firstIn(reply, options);
  const values = Object.values(record);
  return values.length > 1 ? failRead(reply, 'single entry') : values[0];
}

/** The record under a key. "" is read as an empty record. */
export function recordIn<T = ServerRow>(reply: ApiResponse, key: Key, options?: RecordOptions): T {
  if (isEmptyByRefusal(reply, options)) return {} as T;
  const value = valueIn(reply, key, options) ?? (options?.missing === 'empty' ? '' : undefined);
  if (value === '') return {} as T;
  return isRecord(value) ? (value as T) : failRead(reply, key);
}

/** The rows under a key: a list or one record. Empty for "", null, {}, [{}] or a missing key. */
export function rowsIn<T = ServerRow>(reply: ApiResponse, key: Key, options?: ReadOptions): T[] {
  return asRows<T>(valueIn(reply, key, options)) ?? failRead(reply, key);
}

/**
 * For a key whose value is an object with one row for each id or day. Returns each id or day with
 * its row.
 */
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
  const { message, withoutEnvelope } = reply;
  if (message.length === 1 && message[0] === '') return [];
  if (withoutEnvelope === 'single') return failRead(reply, 'list');
  return asRows<T>(message) ?? failRead(reply, 'rows');
}

/** The rows in the first item of the reply's list, where some REST calls put them. */
export function firstRowsIn<T = ServerRow>(reply: ApiResponse, options?: ReadOptions): T[] {
  if (isEmptyByRefusal(reply, options)) return [];
  return (
    (reply.withoutEnvelope ? undefined : asRows<T>(reply.message[0])) ?? failRead(reply, 'list')
  );
}

/** Like `rowsIn`, for a value from deeper in a record. `undefined` if these aren't rows. */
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

/** Use this in `catch` if the caller can go on without the data. Other errors are still thrown. */
export function nothingIfUnread(failure: unknown): undefined {
  if (failure instanceof ReadFailure) return undefined;
  throw failure;
}

export function replyTo(request: ServerRequest): Promise<ApiResponse> {
  return isObservable(request) ? firstValueFrom(request) : Promise.resolve(request);
}

/**
 * Throws because the reply lacks `what`. Also shows an error, unless the request was `quiet`, or
 * the reply itself is a failure: that was shown before.
 */
export function failRead(reply: ApiResponse, what: Key): never {
  const lacks = `The reply holds no ${what === ONLY_KEY ? 'readable entry' : what}`;
  const failure = new ReadFailure(reply.status > 0 ? lacks : flattenMessage(reply.message), reply);
  // Log only the text: an error object would also be sent as an error report.
  console.error('An error occurred', failure.message);
  if (reply.status > 0) tellUnreadable(reply);
  throw failure;
}

function isEmptyByRefusal(reply: ApiResponse, options?: ReadOptions): boolean {
  if (options?.refusal === 'empty' && isRefusal(reply)) return true;
  return isGood(reply) ? false : failRead(reply, 'records');
}
