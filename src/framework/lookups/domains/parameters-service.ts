import { inject, Injectable } from '@angular/core';
import { DomainsParamsService } from './domains-params-service';
import { ParameterValue } from './parameter-value';

/** Each parameter's value, by name, as the only element of a list. "" if there's no value. */
export type ParameterValues = Partial<Record<string, [string]>>;

/** The parameter that contains the codes of the organisation's kinds of calendar events. */
export const EVENTS_PARAMETER = 'HUX_FENWA_EVENTS';

@Injectable({ providedIn: 'root' })
export class KelNgParametersService {
  readonly #service = inject(DomainsParamsService);

  /** Resolves to the requested parameters, and all others that are in the cache. */
  async getParametersValue(names: readonly string[]): Promise<ParameterValues> {
    return this.#known(await this.#service.getParameters(names));
  }

  /** Resolves to `undefined` if the read fails, and to "" if the parameter is empty. */
  async readParameter(name: string): Promise<string | undefined> {
    const [{ value, failed }] = await this.#service.getParameters([name]);
    return failed ? undefined : String(value);
  }

  /** Reads a parameter before a screen needs it. Shows no error if that fails. */
  readAhead(name: string): void {
    void this.#service.getParameters([name], { quiet: true });
  }

  /** `asked` also contains the parameters that couldn't be read, which the cache doesn't keep. */
  #known(asked: ParameterValue[] = []): ParameterValues {
    const all = [...asked, ...this.#service.getCacheParameters()];
    return Object.fromEntries(all.map(({ name, value }) => [name, [value]]));
  }

  // Public API: organisations' own screens use these.

  async setParameterValue(name: string, value: string): Promise<ParameterValues> {
    await this.#service.setParameterValue(new ParameterValue({ nome: name, valor: value }));
    return this.#known();
  }
}
