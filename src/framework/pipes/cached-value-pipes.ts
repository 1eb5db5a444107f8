import {
  inject,
  InjectionToken,
  Injector,
  Pipe,
  signal,
  type PipeTransform,
  type Type,
} from '@angular/core';
import { isRecord } from '@core/is-record';
import type { DomainValueList } from '@framework/lookups/domains/domain-value';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';
import type { ParameterValue } from '@framework/lookups/domains/parameter-value';

/** The name of the domain or parameter for a pipe from `pipeFor`. "" for a pipe in a template. */
const NAME = new InjectionToken('str', { factory: () => '' });

/** Creates a pipe for the domain or parameter `name`. It shows cached values, without a request. */
export function pipeFor<T extends CachedDomainPipe | CachedParameterPipe>(
  pipe: Type<T>,
  name: string,
  parent = inject(Injector),
): T {
  const providers = [
    { provide: NAME, useValue: name },
    { provide: pipe, useFactory: () => new pipe() },
  ];
  return Injector.create({ parent, providers }).get(pipe);
}

@Pipe({ name: 'customDomain' })
export class CachedDomainPipe implements PipeTransform {
  readonly #domains = inject(DomainsParamsService);
  readonly #name = inject(NAME);
  /** The domain's values as last known. They stay when the cache is emptied. */
  #values: DomainValueList = [];

  transform(value: unknown): string {
    if (isRecord(value) && value['meaning']) return String(value['meaning']);
    const code = isRecord(value) ? value['value'] : value;
    // Look the values up at each call: the first read may fail, and a later one succeed.
    this.#values = this.#domains.knownDomainValues(this.#name) ?? this.#values;
    return this.#values.find((entry) => String(entry.value) === String(code))?.meaning ?? '';
  }
}

@Pipe({ name: 'customParameter' })
export class CachedParameterPipe implements PipeTransform {
  readonly #parameter = signal<ParameterValue | undefined>(undefined);

  constructor() {
    void inject(DomainsParamsService)
      .findParameter(inject(NAME))
      ?.then((parameter) => this.#parameter.set(parameter));
  }

  transform(value: unknown): string {
    return String((isRecord(value) && value['value']) || this.#parameter()?.value || '');
  }
}
