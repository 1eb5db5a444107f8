import { firstValueFrom, from } from 'rxjs';
import { fieldOf } from '@framework/values/field-of';

declare const checked: unique symbol;

/** The name of a service's operation. Only `operationOf` gives one, so a bare text does not compile. */
export type OperationName = string & { readonly [checked]: true };

/** `override getFunc = operationOf(this.service, 'getCadastro')`: a misspelt name does not compile. */
export function operationOf<Name extends string>(
  _service: Record<NoInfer<Name>, (...params: never[]) => unknown>,
  name: Name,
): OperationName {
  return name as string as OperationName;
}

/** Calls the operation that a screen has named. It may give a promise or a stream. */
export async function callService<R>(
  service: unknown,
  name: string,
  ...params: unknown[]
): Promise<R> {
  const operation = fieldOf(service, name);
  if (typeof operation !== 'function') throw new TypeError(`The service has no operation ${name}`);
  return firstValueFrom(from<Promise<R>>(operation.apply(service, params)));
}
