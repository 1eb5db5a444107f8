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

/** The domain or parameter that a pipe shows. In a template it has none. */
const NAME = new InjectionToken('str', { factory: () => '' });

/** A pipe for the domain or parameter `name`. It reads the cache, and asks the server nothing. */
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
    // Looked up at each call: the first read may be lost, and another asker's succeed.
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
