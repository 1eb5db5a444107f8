import { isRecord } from '@core/is-record';
import { asText } from '@framework/values/texts';
import { fieldOf } from '@framework/values/field-of';
import type { DatatableOperator } from './operators';

/** One filter of a saved set. Its value is in the format that the server gets. */
export interface StoredRule {
  readonly prop: string;
  readonly value: unknown;
  readonly op: Pick<DatatableOperator, 'old'>;
}

/** A named set of filters. */
export class DatatablePersonalFilter {
  constructor(
    /** Empty for a set that is not saved yet. */
    readonly id: string,
    readonly name: string,
    readonly columns: readonly StoredRule[],
  ) {}

  toFormData(): FormData {
    const form = new FormData();
    form.append('pv_id', this.id);
    form.append('pv_name', this.name);
    form.append('pv_filter', this.#filterText());
    return form;
  }

  toJsonData() {
    return { pv_name: this.name, pv_id: this.id, pv_filter: this.#filterText() };
  }

  #filterText(): string {
    const rules = this.columns
      .filter(({ value }) => value !== '')
      .map(({ prop, op, value }) => ({ field: prop, op: op.old, data: value }));
    return JSON.stringify({ groupOp: 'AND', rules });
  }
}

export type DatatablePersonalFilterList = DatatablePersonalFilter[];

export function toPersonalFilterList(records: unknown): DatatablePersonalFilterList {
  return [records]
    .flat()
    .filter(isRecord)
    .map(
      ({ ID, NAME, FILTER }) =>
        new DatatablePersonalFilter(asText(ID), asText(NAME), readRules(FILTER)),
    );
}

/** A set whose text cannot be read has no rules. It is still listed, so that it can be removed. */
function readRules(text: unknown): StoredRule[] {
  try {
    return [fieldOf(JSON.parse(String(text)), 'rules')]
      .flat()
      .filter(isRecord)
      .map(({ field, op, data }) => ({
        prop: asText(field),
        value: data ?? '',
        op: { old: asText(op) },
      }));
  } catch {
    return [];
  }
}
