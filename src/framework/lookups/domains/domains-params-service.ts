import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import type { ApiResponse, ReadRequestOptions } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import {
  nothingIfUnread,
  readWholeList,
  rowsIn,
  type ServerRequest,
  type ServerRow,
} from '@core/http/read-reply';
import { toSaveResult } from '@core/http/save-result';
import { isFinalNo } from '@core/lost-read';
import { keptPerServer, keptPerServerAndLanguage } from '../kept-list';
import { toDomainValueList, type DomainValue, type DomainValueList } from './domain-value';
import { ParameterValue, type ParameterRow } from './parameter-value';
import { ReadOnceCache } from './read-once-cache';

export interface DomainCacheEntry {
  domain: string;
  values: DomainValueList;
  /** Whether the read has ended, even without success. */
  set: boolean;
  /** `values` is empty because the read failed, not because the domain is. */
  failed?: boolean;
  /** The server has refused the read, and would refuse it again. */
  refused?: boolean;
}

/**
 * Reads the installation's domains (lists of coded values) and parameters (settings), and keeps
 * them. After a failure, the next call reads again. No method ever rejects.
 */
@Injectable({ providedIn: 'root' })
export class DomainsParamsService {
  readonly #http = inject(HttpApiService);
  readonly #config = inject(ConfigService);
  readonly #domains = keptPerServerAndLanguage(() => new ReadOnceCache<DomainCacheEntry>());
  readonly #parameters = keptPerServer(() => new ReadOnceCache<ParameterValue>());

  /** Returns the same list to all callers, or an empty one after a failure. */
  async getDomainValues(name: string): Promise<DomainValueList> {
    return (await this.getDomain(name)).values;
  }

  /** Like `getDomainValues`, but also tells whether the read has failed. */
  getDomain(name: string): Promise<DomainCacheEntry> {
    return this.#domains().read(name, { domain: name, values: [], set: false }, async (entry) => {
      const path = this.#path('domains', 'domain', name);
      const reply = await firstValueFrom(this.#http.get(path, {}, { write: false }));
      const rows = await readDomainRows(reply).catch(nothingIfUnread);
      entry.failed = !rows;
      entry.refused = isFinalNo(reply);
      if (rows) entry.values = toDomainValueList(rows);
      return !entry.failed;
    });
  }

  /** Also reads `fallback` if `name` gives no values: servers name some domains differently. */
  async getDomainOr(name: string, fallback?: string): Promise<DomainCacheEntry> {
    const domain = await this.getDomain(name);
    return fallback && !domain.values.length ? this.getDomain(fallback) : domain;
  }

  /** The domain's values, if they have been read. Templates update as soon as they are. */
  knownDomainValues(name: string): DomainValueList | undefined {
    return this.#domains().known(name)?.values;
  }

  /** Returns the parameters in the order of `names`. If one can't be read, its value is empty. */
  getParameters(names: readonly string[], options?: ReadRequestOptions): Promise<ParameterValue[]> {
    const fill = async (entry: ParameterValue) => {
      const path = this.#path('parameters', 'parameter', entry.name, 'value');
      const reply = await firstValueFrom(this.#http.get(path, {}, { ...options, write: false }));
      const row = await readParameterRow(reply).catch(nothingIfUnread);
      if (!row) {
        entry.failed = reply;
        return false;
      }
      const { id, value } = new ParameterValue(row);
      Object.assign(entry, { id, value });
      return true;
    };
    return Promise.all(
      names.map((name) => this.#parameters().read(name, new ParameterValue(name), fill)),
    );
  }

  getCacheParameters(): ParameterValue[] {
    return this.#parameters().entries();
  }

  /** Resolves to a parameter that was requested before. Doesn't send a request itself. */
  findParameter(name: string): Promise<ParameterValue> | undefined {
    return this.#parameters().find(name);
  }

  #path(family: string, ...segments: string[]): string {
    const rest = segments.map(encodeURIComponent).join('/');
    return this.#config.restPath(`${family}/{client}/{source}/{lang}/${rest}`);
  }

  // Public API: organisations' own screens use these.

  async setDomainValue(value: DomainValue, name: string): Promise<ApiResponse> {
    const domains = this.#domains();
    const path = this.#path('domains', 'domain', name, 'values', 'value');
    const reply = await firstValueFrom(
      value.id
        ? this.#http.put(`${path}/${encodeURIComponent(value.id)}`, value.toJsonData(), {
            write: 'unseen',
          })
        : this.#http.post(path, value.toJsonData(), { write: 'unseen' }),
    );
    const values = toSaveResult(reply).status > 0 ? (await domains.find(name))?.values : undefined;
    // Values that were added here have no id yet, so compare the objects themselves.
    const cached = values?.find((other) => (value.id ? other.id === value.id : other === value));
    if (cached) Object.assign(cached, value);
    else values?.push(value);
    return reply;
  }

  clearDomainsCache(): Promise<ApiResponse> {
    return this.#clear('domains', this.#domains());
  }

  async setParameterValue(parameter: ParameterValue): Promise<ApiResponse> {
    const parameters = this.#parameters();
    const path = this.#path('parameters', 'parameter', parameter.name, 'values');
    const reply = await firstValueFrom(
      this.#http.put(path, [parameter.toJsonData()], { write: 'unseen' }),
    );
    const cached = toSaveResult(reply).status > 0 && (await parameters.find(parameter.name));
    if (cached) cached.value = parameter.value;
    return reply;
  }

  getCacheDomains(): DomainCacheEntry[] {
    return this.#domains().entries();
  }

  clearParametersCache(): Promise<ApiResponse> {
    return this.#clear('parameters', this.#parameters());
  }

  async #clear(family: string, cache: { clear(): void }): Promise<ApiResponse> {
    const reply = await firstValueFrom(
      this.#http.delete(this.#path(family, 'cleanCache'), {}, { write: 'unseen' }),
    );
    if (toSaveResult(reply).status > 0) cache.clear();
    return reply;
  }
}

/** A reply with an empty list is a domain without values. */
async function readDomainRows(reply: ApiResponse): Promise<ServerRow[]> {
  return reply.status > 0 && !reply.message.length ? [] : rowsIn(reply, 'values');
}

/** A reply with an empty list is a parameter without a value. */
async function readParameterRow(request: ServerRequest): Promise<ParameterRow> {
  return (await readWholeList<ParameterRow>(request))[0] ?? {};
}
