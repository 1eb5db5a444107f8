import { Directive, inject, input, signal, type OnInit } from '@angular/core';
import { EMPTY, of } from 'rxjs';
import type { DomainValue } from '@framework/lookups/domains/domain-value';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';
import { asText } from '@framework/values/texts';
import type { ItemList } from '../autocomplete/look-up-input';
import { FieldInput } from '../field-input';
import { meaningOf } from '../read-mode-text';

/** The base of autocomplete and chips for a domain. Keeps their place until the domain is read. */
@Directive({ host: { '[style.min-height.px]': '84' } })
export abstract class DomainLookUp extends FieldInput implements OnInit {
  /** Set this at the start: a later change doesn't load the other domain. */
  readonly domainName = input('', { transform: asText });

  protected readonly values = signal<ItemList | undefined>(undefined);
  protected readonly readFailed = signal(false);
  protected readonly meaningOf = meaningOf;
  /** Only the code if the meaning is missing, as for a stored code whose domain can't be read. */
  protected readonly codeAndMeaning = ({ value, meaning }: DomainValue) =>
    meaning ? `${value} - ${meaning}` : value;

  readonly #domains = inject(DomainsParamsService);

  ngOnInit(): void {
    void this.load();
  }

  protected async load(): Promise<void> {
    this.readFailed.set(false);
    const { values, failed } = await this.#domains.getDomain(this.domainName());
    // Not an empty list: that would mean that the stored value no longer exists.
    this.values.set(failed ? EMPTY : of(values));
    this.readFailed.set(!!failed);
  }
}
