import { firstValueFrom, from } from 'rxjs';
import { fieldOf } from '@framework/values/field-of';

declare const checked: unique symbol;

/** A service's operation, by name. Use `operationOf` to make one: a plain string won't compile. */
export type OperationName = string & { readonly [checked]: true };

/**
 * Names a service's operation, so that a misspelt name does not compile:
 * `override getFunc = operationOf(this.service, 'getCadastro')`.
 */
export function operationOf<Name extends string>(
  _service: Record<NoInfer<Name>, (...params: never[]) => unknown>,
  name: Name,
): OperationName {
  return name as string as OperationName;
}

/** Calls the service's operation `name`, which may return a promise or an observable. */
export async function callService<R>(
  service: unknown,
  name: string,
  ...params: unknown[]
): Promise<R> {
  const operation = fieldOf(service, name);
  if (typeof operation !== 'function') throw new TypeError(`The service has no operation ${name}`);
  return firstValueFrom(from<Promise<R>>(operation.apply(service, params)));
}
