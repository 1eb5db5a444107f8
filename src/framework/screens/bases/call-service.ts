import { firstValueFrom, from } from 'rxjs';
import { fieldOf } from '@framework/values/field-of';

/** Calls the operation that a screen has named. It may give a promise or a stream. */
export async function callService<R>(service: unknown, name: string, param: unknown): Promise<R> {
  const operation = fieldOf(service, name);
  if (typeof operation !== 'function') throw new TypeError(`The service has no operation ${name}`);
  return firstValueFrom(from<Promise<R>>(operation.call(service, param)));
}
