import { inject, Injectable } from '@angular/core';
import { DomainsParamsService } from './domains-params-service';
import { ParameterValue } from './parameter-value';

/** Each parameter's name with a list of its one value; "" is no value. */
export type ParameterValues = Partial<Record<string, [string]>>;

/** Names the organisation's kinds of event, one code after the other. */
export const EVENTS_PARAMETER = 'HUX_FENWA_EVENTS';

@Injectable({ providedIn: 'root' })
export class KelNgParametersService {
  readonly #service = inject(DomainsParamsService);

  /** Gives the parameters asked for, and every other one that is known by now. */
  async getParametersValue(names: readonly string[]): Promise<ParameterValues> {
    return this.#known(await this.#service.getParameters(names));
  }

  /** For those who must tell a failed read, which gives nothing, from an empty value. */
  async readParameter(name: string): Promise<string | undefined> {
    const [{ value, failed }] = await this.#service.getParameters([name]);
    return failed ? undefined : String(value);
  }

  /** Reads a parameter before anyone asks for it. Nobody is told of a failure. */
  readAhead(name: string): void {
    void this.#service.getParameters([name], { quiet: true });
  }

  /** `asked` also holds the parameters whose read failed, which the cache has dropped. */
  #known(asked: ParameterValue[] = []): ParameterValues {
    const all = [...asked, ...this.#service.getCacheParameters()];
    return Object.fromEntries(all.map(({ name, value }) => [name, [value]]));
  }

  // For hosts: nothing here calls these.

  async setParameterValue(name: string, value: string): Promise<ParameterValues> {
    await this.#service.setParameterValue(new ParameterValue({ nome: name, valor: value }));
    return this.#known();
  }
}
