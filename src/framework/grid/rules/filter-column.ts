import { hasDecimals } from './column-types';
import type { ColumnType } from './grid-config';
import type { DatatableOperator } from './operators';

/** One filter or one sort of a column, never changed in place. */
export interface DatatableFilterColumn {
  /**
   * The filter's key within its grid. A filter in a column's header and the chip that mirrors it in
   * the drawer are two entries with the same key.
   */
  readonly index: number;
  readonly name: string;
  readonly prop: string;
  /**
   * The value of the filter's field. In a `DatatableFilterColumnList`, the value to send. "" for no
   * filter.
   */
  readonly value: unknown;
  readonly type: ColumnType;
  readonly op: DatatableOperator;
  readonly order: '' | 'asc' | 'desc';
}

type Operators = readonly DatatableOperator[];

/**
 * Maps a filter's operator to that of a list. Filters of one column with the same list operator are
 * sent as one: two of "eq" (equals) become one of "in" (is one of).
 */
const GROUPS: Record<string, string | undefined> = {
  eq: 'in',
  in: 'in',
  ne: 'ni',
  ni: 'ni',
  cn: 'cn',
  nc: 'nc',
};

/** A decimal number can't be sent in a list, so a simple operator replaces that of the list. */
const SINGLE: Record<string, string | undefined> = { in: 'eq', ni: 'ne' };

const textOf = ({ value }: DatatableFilterColumn) => String(value ?? '');
const isDecimal = (entry: DatatableFilterColumn) =>
  entry.type === 'number' && hasDecimals(textOf(entry));
const orderOf = ({ prop, order }: DatatableFilterColumn) => (order ? [`${prop} ${order}`] : []);

/** The filters and sorts of a request, in the four forms that servers take. */
export class DatatableFilterColumnList {
  constructor(readonly entries: readonly DatatableFilterColumn[] = []) {}

  getAuxData(operators: Operators): DatatableFilterColumn[] {
    const merged = new Set<string>();
    return this.entries.flatMap((entry) => {
      const group = GROUPS[entry.op.old];
      if (!group) return entry;
      // In a list, 12,5 would be two values.
      if (isDecimal(entry)) {
        const single = SINGLE[entry.op.old];
        return { ...entry, op: operators.find(({ old }) => old === single) ?? entry.op };
      }
      const members = this.entries.filter(
        (other) =>
          other.prop === entry.prop &&
          textOf(other) &&
          GROUPS[other.op.old] === group &&
          !isDecimal(other),
      );
      const key = `${group} ${entry.prop}`;
      if (!entry.order && (!members.length || merged.has(key))) return [];
      merged.add(key);

      const value = members.map(textOf).join(',');
      // A list operator, such as "in", would split a text at its comma.
      const standsAlone = members.length === 1 && value.includes(',');
      const op = standsAlone ? members[0].op : operators.find(({ old }) => old === group);
      return { ...entry, value, op: op ?? entry.op };
    });
  }

  /** Returns one object for each parameter, since the same keys repeat for each filter. */
  toData(operators: Operators): Record<string, string>[] {
    const params: Record<string, string>[] = [];
    for (const entry of this.getAuxData(operators)) {
      const value = textOf(entry);
      if (value)
        params.push({ parr_filters: entry.prop }, { parr_value: value }, { parr_op: entry.op.id });
      for (const order of orderOf(entry)) params.push({ parr_order: order });
    }
    return params;
  }

  /** Sorted by label, with the list filters ("in" and "not in") last. */
  toJsonData(operators: Operators) {
    const place = ({ op }: DatatableFilterColumn) => ['in', 'not in'].indexOf(op.id);
    const entries = this.getAuxData(operators).sort(
      (a, b) => place(a) - place(b) || a.name.localeCompare(b.name),
    );
    return {
      filters: entries
        .filter((entry) => !['', '%', '%%'].includes(textOf(entry)))
        .map((entry) => ({ name: entry.prop, value: textOf(entry), op: entry.op.id })),
      orders: entries.flatMap(orderOf),
    };
  }

  toXlsxData(operators: Operators) {
    const entries = this.getAuxData(operators);
    const filters = entries.filter(textOf);
    return {
      parr_filters: filters.map(({ prop }) => prop),
      parr_op: filters.map(({ op }) => op.id),
      parr_order: entries.flatMap(orderOf),
      parr_value: filters.map(textOf),
      parr_cols_tot: this.#totals(),
      definitions: this.#definitions(),
    };
  }

  toXlsxDataNode(operators: Operators) {
    return {
      ...this.toJsonData(operators),
      cols_tot: this.#totals(),
      definitions: this.#definitions(),
    };
  }

  #totals(): string[] {
    const numbers = this.entries.filter(({ type }) => type === 'number');
    return [...new Set(numbers.map(({ prop }) => prop))];
  }

  #definitions() {
    return Object.fromEntries(this.entries.map(({ prop, name, type }) => [prop, { name, type }]));
  }
}
