import { computed, effect, inject, signal, untracked } from '@angular/core';
import { ConfigService } from '@core/config/config-service';
import { isRecord } from '@core/is-record';
import { KelNgDateService } from '@framework/dates/date-service';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { decimalSign, shownNumber } from '@framework/values/typed-number';

interface HeldValue {
  value: unknown;
  type?: string;
  /** The domain from which `value` was chosen. */
  domain?: string;
  fallbackDomain?: string;
}

export const meaningOf = (value: unknown): string => asText(fieldOf(value, 'meaning'));

/**
 * Returns a function for the text that a field shows in read mode. If the value is a bare code of a
 * domain, this reads the domain's list to find its meaning. Call it in an injection context.
 */
export function injectReadModeText(held: () => HeldValue): () => unknown {
  const domains = inject(DomainsParamsService);
  const config = inject(ConfigService);
  const isAsked = signal(false);
  const codeIn = ({ value, domain }: HeldValue) =>
    domain && !meaningOf(value) ? asText(isRecord(value) ? value['value'] : value) : '';
  // The names of the domains to read. `held` changes with each typed character, but these names
  // don't. So the effect below doesn't repeat a failed request each time.
  const wanted = computed(() => {
    const field = held();
    return codeIn(field) ? `${field.domain} ${field.fallbackDomain ?? ''}` : '';
  });
  effect(() => {
    const [domain, fallback] = wanted().split(' ');
    if (!domain) return;
    const read = untracked(() => domains.getDomainOr(domain, fallback));
    void read.then(() => isAsked.set(true));
  });

  return () => {
    const field = held();
    const { value, type, domain, fallbackDomain = '' } = field;
    if (type === 'number') return shownNumber(value, decimalSign(config));
    if (type === 'date') return KelNgDateService.getDateStatic(value);
    if (!domain) return value;
    const values = [domain, fallbackDomain].flatMap(
      (name) => domains.knownDomainValues(name) ?? [],
    );
    const code = codeIn(field);
    const named = values.find((entry) => String(entry.value) === code);
    return meaningOf(value) || named?.meaning || (isAsked() && code);
  };
}
