import { isRecord } from '@core/is-record';

export interface DomainValueRow {
  id?: string;
  value?: string;
  meaning?: string;
  /** "S" or "Y" for yes. */
  enabled?: string;
}

/** One coded value of a domain, such as "S" with the meaning "Sim". */
export class DomainValue {
  /** Empty unless the value comes from the server's list of the domain. */
  id: string;
  value: string;
  meaning: string;
  enabled: boolean;

  constructor(row: DomainValueRow = {}) {
    this.id = row.id ?? '';
    this.value = row.value ?? '';
    this.meaning = row.meaning ?? '';
    this.enabled = row.enabled === 'S' || row.enabled === 'Y';
  }

  // Public API: organisations' own screens use these.

  /** The code of a stored value is never sent again. */
  toJsonData(): DomainValueRow {
    const code = this.id ? {} : { value: this.value };
    return { ...code, enabled: this.enabled ? 'S' : 'N', meaning: this.meaning };
  }
}

export type DomainValueList = DomainValue[];

export function toDomainValueList(rows: unknown): DomainValueList {
  return Array.isArray(rows) ? rows.filter(isRecord).map((row) => new DomainValue(row)) : [];
}
