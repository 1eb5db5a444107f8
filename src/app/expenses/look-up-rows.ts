import { catchError, EMPTY, firstValueFrom, map, throwIfEmpty, type Observable } from 'rxjs';
import type { ApiResponse } from '@core/http/api-response';
import { ReadFailure } from '@core/http/read-failure';
import { nothingIfUnread, rowsIn, type ReadOptions } from '@core/http/read-reply';
import type { ItemList } from '@framework/fields/autocomplete/look-up-input';

/** The list that a look-up emits. Rejects if the look-up completes without one, i.e. has failed. */
export function answerOf<T>(list: ItemList<T>): Promise<readonly T[]> {
  const failure = () => new ReadFailure('The look-up has failed');
  return firstValueFrom(list.pipe(throwIfEmpty(failure)));
}

/**
 * The rows under a key of the reply. After a failure, the observable completes without a list,
 * unless `options` say otherwise: an empty list could make the field clear its value.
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
