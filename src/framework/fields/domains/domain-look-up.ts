import { Directive, inject, input, signal, type OnInit } from '@angular/core';
import { EMPTY, of } from 'rxjs';
import type { DomainValue } from '@framework/lookups/domains/domain-value';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';
import { asText } from '@framework/values/texts';
import type { ItemList } from '../autocomplete/look-up-input';
import { FieldInput } from '../field-input';
import { meaningOf } from '../held-text';

/** What the autocomplete and the chips over a domain share. Their place is kept while it is read. */
@Directive({ host: { '[style.min-height.px]': '84' } })
export abstract class DomainLookUp extends FieldInput implements OnInit {
  /** Read once, at the start. */
  readonly domainName = input('', { transform: asText });

  protected readonly values = signal<ItemList | undefined>(undefined);
  protected readonly unread = signal(false);
  protected readonly meaningOf = meaningOf;
  /** A stored code has no meaning when the domain cannot be read. */
  protected readonly codeAndMeaning = ({ value, meaning }: DomainValue) =>
    meaning ? `${value} - ${meaning}` : value;

  readonly #domains = inject(DomainsParamsService);

  ngOnInit(): void {
    void this.load();
  }

  protected async load(): Promise<void> {
    this.unread.set(false);
    const { values, failed } = await this.#domains.getDomain(this.domainName());
    // An empty list would say that the stored value is no more.
    this.values.set(failed ? EMPTY : of(values));
    this.unread.set(!!failed);
  }
}
