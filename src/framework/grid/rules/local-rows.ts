import { hasDecimals, rulesOf, valuesOf, type Reading } from './column-types';
import type { DatatableFilterColumn } from './filter-column';
import type { DatatableColumnConfig, DatatableRow } from './grid-config';

type Test = (cell: Reading, wanted: Reading) => boolean;

/**
 * Compares like a sort function. Returns NaN, which is neither equal, smaller nor greater, if the
 * cell is empty or only one side has a `value`.
 */
function compare(cell: Reading, wanted: Reading): number {
  if (cell.value === undefined && wanted.value === undefined) {
    if (cell.text === wanted.text) return 0;
    return !cell.text ? NaN : cell.text < wanted.text ? -1 : 1;
  }
  if (cell.value === undefined || wanted.value === undefined) return NaN;
  if (cell.value < wanted.value) return -1;
  return cell.value > (wanted.last ?? wanted.value) ? 1 : 0;
}

/** The test of each operator, by its symbol. */
const TESTS: Record<string, Test> = {
  '==': (cell, wanted) => compare(cell, wanted) === 0,
  '>': (cell, wanted) => compare(cell, wanted) > 0,
  '<': (cell, wanted) => compare(cell, wanted) < 0,
  '>=': (cell, wanted) => compare(cell, wanted) >= 0,
  '<=': (cell, wanted) => compare(cell, wanted) <= 0,
  '!': (cell, wanted) => compare(cell, wanted) !== 0,
  '=': (cell, wanted) => compare(cell, wanted) === 0,
  '!=': (cell, wanted) => compare(cell, wanted) !== 0,
  '~': (cell, { text }) => cell.text.includes(text),
  '^': (cell, { text }) => cell.text.startsWith(text),
  '|': (cell, { text }) => cell.text.endsWith(text),
  '!~': (cell, { text }) => !cell.text.includes(text),
  '!^': (cell, { text }) => !cell.text.startsWith(text),
  '!@': (cell, { text }) => !cell.text.endsWith(text),
};

// The loops over all rows use no callbacks or iterators: those are slow until the browser has
// compiled them, and the user waits for the first run.

/** One column of all rows. Each distinct cell is read once, however often it is compared. */
class ColumnReadings {
  readonly #distinct: Reading[][] = [];
  /** For each row, the place of its cell in `#distinct`. */
  readonly #places: Uint32Array;
  #ranks?: Int32Array;

  constructor(rows: readonly DatatableRow[], column: DatatableColumnConfig) {
    const { read } = rulesOf(column.type);
    const readOne = (value: unknown) => read(value, column);
    const seen = new Map<unknown, number>();
    this.#places = new Uint32Array(rows.length);
    for (let row = 0; row < rows.length; row++) {
      const cell = rows[row][column.prop];
      let place = seen.get(cell);
      if (place === undefined) {
        const readings = Array.isArray(cell) ? valuesOf(cell).map(readOne) : [readOne(cell)];
        seen.set(cell, (place = this.#distinct.push(readings) - 1));
      }
      this.#places[row] = place;
    }
  }

  /**
   * The `rows` whose cell passes `test` with one of `wanted`. A cell that is a list passes if one
   * of its elements does.
   */
  filter(rows: Uint32Array, test: Test, wanted: readonly Reading[]): Uint32Array {
    const [distinct, places] = [this.#distinct, this.#places];
    const passes = new Uint8Array(distinct.length);
    for (const value of wanted) {
      for (let place = 0; place < passes.length; place++) {
        const cell = distinct[place];
        for (let i = 0; !passes[place] && i < cell.length; i++) {
          if (test(cell[i], value)) passes[place] = 1;
        }
      }
    }
    const kept = new Uint32Array(rows.length);
    let count = 0;
    for (let i = 0; i < kept.length; i++) if (passes[places[rows[i]]]) kept[count++] = rows[i];
    return kept.subarray(0, count);
  }

  /** Sorts `rows` by their cells, with empty cells last. Rows with equal cells keep their order. */
  sort(rows: Uint32Array, order: string, collator: Intl.Collator): Uint32Array {
    const [ranks, places] = [(this.#ranks ??= ranksOf(this.#distinct, collator)), this.#places];
    const last = ranks.length;
    // A counting sort: it needs no comparison at all.
    const slots = new Uint32Array(rows.length);
    const starts = new Uint32Array(last + 2);
    for (let i = 0; i < slots.length; i++) {
      const rank = ranks[places[rows[i]]];
      slots[i] = rank < 0 ? last : order === 'desc' ? last - 1 - rank : rank;
      starts[slots[i] + 1]++;
    }
    for (let slot = 1; slot < starts.length; slot++) starts[slot] += starts[slot - 1];
    const sorted = new Uint32Array(rows.length);
    for (let i = 0; i < sorted.length; i++) sorted[starts[slots[i]]++] = rows[i];
    return sorted;
  }

  sum(rows: Uint32Array): number | undefined {
    const [distinct, places] = [this.#distinct, this.#places];
    let sum: number | undefined;
    for (let i = 0, count = rows.length; i < count; i++) {
      const cell = distinct[places[rows[i]]];
      for (let j = 0, length = cell.length; j < length; j++) {
        const { value } = cell[j];
        if (value !== undefined) sum = (sum ?? 0) + value;
      }
    }
    // Removes rounding errors: 0.1 + 0.2 is not quite 0.3.
    return sum && Number(sum.toFixed(8));
  }
}

/** Each cell's rank in ascending order, or -1 if empty. Numbers and dates come before texts. */
function ranksOf(cells: readonly Reading[][], collator: Intl.Collator): Int32Array {
  const keys: (number | string)[] = [];
  const values: number[] = [];
  const texts: string[] = [];
  for (let place = 0; place < cells.length; place++) {
    const first: Reading | undefined = cells[place][0];
    const key = (keys[place] = first?.order ?? first?.value ?? first?.text ?? '');
    if (typeof key === 'number') values.push(key);
    else if (key) texts.push(key);
  }
  const numbers = new Float64Array(values).sort();
  texts.sort(collator.compare);
  const textRanks = new Map(texts.map((text, index) => [text, numbers.length + index]));
  const ranks = new Int32Array(keys.length);
  for (let place = 0; place < ranks.length; place++) {
    const key = keys[place];
    ranks[place] = typeof key === 'number' ? firstPlace(numbers, key) : (textRanks.get(key) ?? -1);
  }
  return ranks;
}

function firstPlace(ascending: Float64Array, value: number): number {
  let low = 0;
  let high = ascending.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (ascending[middle] < value) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** A whole list, filtered, sorted and summed without the server. */
export class LocalRows {
  readonly #readings = new Map<string, ColumnReadings>();
  readonly #collator: Intl.Collator;
  readonly #all: Uint32Array;
  /** The rows that passed the last filters, and their sums. Sorting and paging keep them. */
  #kept: { filters: string; rows: Uint32Array; sums: Map<string, number | undefined> };

  constructor(
    private readonly bckRows: readonly DatatableRow[],
    private readonly columns: readonly DatatableColumnConfig[],
    language: string,
  ) {
    this.#collator = new Intl.Collator(language);
    this.#all = Uint32Array.from(bckRows.keys());
    this.#kept = { filters: '', rows: this.#all, sums: new Map() };
  }

  /** The matching rows, sorted. The filters' values must be in the format that the server gets. */
  filterRows(entries: readonly DatatableFilterColumn[]): DatatableRow[] {
    const filters = entries.filter(({ value }) => value !== '');
    const key = filters.map(({ prop, op, value }) => JSON.stringify([prop, op.name, value])).join();
    if (key !== this.#kept.filters) {
      const rows = conditions(filters).reduce((left, one) => this.#filter(left, one), this.#all);
      this.#kept = { filters: key, rows, sums: new Map() };
    }
    let { rows } = this.#kept;
    // The sort is stable, so the most important one must run last.
    for (const { prop, order } of entries.filter(({ order }) => order).reverse()) {
      rows = this.#column(prop).sort(rows, order, this.#collator);
    }
    const { bckRows } = this;
    const shown: DatatableRow[] = [];
    for (let i = 0; i < rows.length; i++) shown[i] = bckRows[rows[i]];
    return shown;
  }

  /** The sum of the rows that passed the last filters. Undefined if all amounts are empty. */
  sumTotals(prop: string): number | undefined {
    const { rows, sums } = this.#kept;
    if (!sums.has(prop)) sums.set(prop, this.#column(prop).sum(rows));
    return sums.get(prop);
  }

  /** The `rows` that match one of `alternatives`, which are filters of one column and operator. */
  #filter(rows: Uint32Array, alternatives: readonly DatatableFilterColumn[]): Uint32Array {
    const [{ prop, type, op }] = alternatives;
    const wanted = alternatives.map(({ value }) => {
      const text = op.case ? String(value).replaceAll('%', '') : String(value);
      // Operators such as "contains" may search for a part of a date, so don't read it as a date.
      return op.case && type === 'date' ? { text } : rulesOf(type).read(text);
    });
    return this.#column(prop).filter(rows, TESTS[op.name], wanted);
  }

  #column(prop: string): ColumnReadings {
    let readings = this.#readings.get(prop);
    if (!readings) {
      const column = this.columns.find((column) => column.prop === prop) ?? { name: '', prop };
      this.#readings.set(prop, (readings = new ColumnReadings(this.bckRows, column)));
    }
    return readings;
  }
}

/**
 * Groups the filters into conditions. A row must match one filter of each condition. Only the "is
 * one of" filters (symbol "=") of one column share a condition.
 */
function conditions(entries: readonly DatatableFilterColumn[]): DatatableFilterColumn[][] {
  const groups = new Map<unknown, DatatableFilterColumn[]>();
  for (const entry of entries.flatMap(singly)) {
    const key = entry.op.name === '=' ? entry.prop : entry;
    groups.set(key, [...(groups.get(key) ?? []), entry]);
  }
  return [...groups.values()];
}

/** Splits an "in" or "not in" filter, whose value is a list, into one filter for each value. */
function singly(entry: DatatableFilterColumn): DatatableFilterColumn[] {
  const text = String(entry.value);
  const isOne = entry.type === 'number' && hasDecimals(text);
  if (isOne || !['=', '!='].includes(entry.op.name)) return [entry];
  const values = text.split(',').map((value) => value.trim());
  return values.filter(Boolean).map((value) => ({ ...entry, value }));
}
