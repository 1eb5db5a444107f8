import { inject, Injectable } from '@angular/core';
import type { ApiResponse } from '@core/http/api-response';
import type { DomainValue, DomainValueList } from '@framework/lookups/domains/domain-value';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';

/** For screens: reads and changes the server's domains, which are lists of coded values. */
@Injectable({ providedIn: 'root' })
export class KelNgUiDomainsService {
  readonly #domains = inject(DomainsParamsService);

  /** The cached list itself: every reader shares it, so none may change it. */
  getDomainValues(domainName: string): Promise<DomainValueList> {
    return this.#domains.getDomainValues(domainName);
  }

  // Public API: organisations' own screens use these.

  setDomainValue(value: DomainValue, domainName: string): Promise<ApiResponse> {
    return this.#domains.setDomainValue(value, domainName);
  }
}
