import { added, type DomainRow } from '../additions';
import { perOrganisation } from '../organisation';

export interface DomainEntry {
  id: string;
  value: string;
  pt: string;
  en: string;
  enabled: string;
}

const SHARED: Record<string, DomainRow[]> = {
  SIM_NAO: [
    ['S', 'Sim', 'Yes'],
    ['N', 'Não', 'No'],
  ],
  WFUI_ACT_FINISHED_STATUS: [
    ['APR', 'Aprovado', 'Approved'],
    ['REJ', 'Rejeitado', 'Rejected'],
    ['CAN', 'Cancelado', 'Cancelled'],
  ],
};

/** Each organisation's domains by name. A domain that two areas add has the values of both. */
export const domainsOf = perOrganisation((org) => {
  const domains = new Map<string, DomainEntry[]>();
  let lastId = 0;
  for (const [name, rows] of [SHARED, ...added(org, 'domains')].flatMap((some) =>
    Object.entries(some),
  )) {
    const entries = domains.get(name) ?? [];
    domains.set(name, entries);
    for (const [value, pt, en, enabled = 'S'] of rows) {
      if (entries.some((entry) => entry.value === value)) continue;
      entries.push({ id: String(++lastId), value, pt, en, enabled });
    }
  }
  return domains;
});
