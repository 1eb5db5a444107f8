import { firstValueFrom, type Observable } from 'rxjs';
import type { ApiResponse } from '@core/http/api-response';
import { flattenMessage } from '@core/http/flatten-message';
import { ReadFailure } from '@core/http/read-failure';
import { isRecord } from '@core/is-record';
import type { SaveResult } from '@framework/screens/bases/edit-form-base';
import type { ServerRow } from '@framework/records/record-fields';

type Request = Observable<ApiResponse>;

/** The record under `key`, where "" is one without fields. Rejects when there is none. */
export async function readRecord(request: Request, key: string): Promise<ServerRow> {
  const reply = await firstValueFrom(request);
  const value = valueUnder(key, reply);
  if (value === '') return {};
  return isRecord(value) ? value : fail(key, reply);
}

/**
 * The rows under `key`, which may hold a list, one row or nothing. A warning (status 0) gives no
 * rows; an error rejects, since it must not look like an empty list.
 */
export async function readRows(request: Request, key: string): Promise<ServerRow[]> {
  const reply = await firstValueFrom(request);
  if (reply.status < 0 || !reply.message.length) fail(key, reply);
  return [valueUnder(key, reply)].flat().filter(isRecord);
}

/** The rows under a key that always holds a list, or "" for an empty one. Rejects on all else. */
export async function readList(request: Request, key: string): Promise<ServerRow[]> {
  const reply = await firstValueFrom(request);
  const value = valueUnder(key, reply);
  if (value === '') return [];
  return Array.isArray(value) ? value : fail(key, reply);
}

/**
 * The reply's first item, which can refuse inside a reply that succeeded. After a failed call it is
 * a text, after an empty reply nothing.
 */
export async function save(request: Request): Promise<SaveResult | string | undefined> {
  return (await firstValueFrom(request)).message[0] as SaveResult | string | undefined;
}

function valueUnder(key: string, { status, message: [first] }: ApiResponse): unknown {
  return status > 0 && isRecord(first) ? first[key] : undefined;
}

function fail(key: string, reply: ApiResponse): never {
  const { status, message } = reply;
  const text = status > 0 ? `The reply holds no ${key}` : flattenMessage(message);
  const error = new ReadFailure(text, reply);
  // A failed call has been told already. Logged as an error, it would be reported on top of that.
  console.error('An error occurred', status > 0 ? error : error.message);
  throw error;
}
