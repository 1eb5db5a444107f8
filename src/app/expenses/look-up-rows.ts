import { catchError, EMPTY, firstValueFrom, map, throwIfEmpty, type Observable } from 'rxjs';
import type { ApiResponse } from '@core/http/api-response';
import { ReadFailure } from '@core/http/read-failure';
import { nothingIfUnread, rowsIn, type ReadOptions } from '@core/http/read-reply';
import type { ItemList } from '@framework/fields/autocomplete/look-up-input';

/** It fails where the look-up has delivered no list. */
export function answerOf<T>(list: ItemList<T>): Promise<readonly T[]> {
  const failure = () => new ReadFailure('The look-up has failed');
  return firstValueFrom(list.pipe(throwIfEmpty(failure)));
}

/**
 * The rows under a key. A failure delivers no list, unless `options` say otherwise: an empty one would
 * empty the stored choice.
 */
export function lookUpRows<T>(
  request: Observable<ApiResponse>,
  key: string,
  options?: ReadOptions,
): Observable<T[]> {
  return request.pipe(
    map((reply) => rowsIn<T>(reply, key, options)),
    catchError((failure) => nothingIfUnread(failure) ?? EMPTY),
  );
}
