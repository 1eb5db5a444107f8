import { rulesOf, valuesOf, type Reading } from './column-types';
import type { DatatableFilterColumn } from './filter-column';
import type { DatatableColumnConfig, DatatableRow } from './grid-config';

type Test = (cell: Reading, wanted: Reading) => boolean;

function compare(cell: Reading, wanted: Reading): number {
  if (cell.value !== undefined && wanted.value !== undefined) return cell.value - wanted.value;
  return cell.text === wanted.text ? 0 : cell.text < wanted.text ? -1 : 1;
}

/** By the operator's symbol. */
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

/** One column of all rows. Each distinct cell is read once, however often it is compared. */
class ColumnReadings {
  readonly #distinct: Reading[][] = [];
  /** For each row, the place of its cell in `#distinct`. */
  readonly #places: number[];
  #ranks?: number[];

  constructor(rows: readonly DatatableRow[], column: DatatableColumnConfig) {
    const { read } = rulesOf(column.type);
    const seen = new Map<unknown, number>();
    this.#places = rows.map(({ [column.prop]: cell }) => {
      let place = seen.get(cell);
      if (place === undefined) {
        place = this.#distinct.push(valuesOf(cell).map((value) => read(value, column))) - 1;
        seen.set(cell, place);
      }
      return place;
    });
  }

  at(row: number): Reading[] {
    return this.#distinct[this.#places[row]];
  }

  /** A list passes when one of its elements does. */
  passing(test: Test, wanted: Reading): (row: number) => boolean {
    const verdicts = this.#distinct.map((cell) => cell.some((value) => test(value, wanted)));
    return (row) => verdicts[this.#places[row]];
  }

  /** `rows` in the order of their cells, empty ones last. Equal ones stay in the order they came. */
  sort(rows: readonly number[], order: string, collator: Intl.Collator): number[] {
    const ranks = (this.#ranks ??= ranksOf(this.#distinct, collator));
    const last = ranks.length;
    const slots = ranks.map((rank) =>
      rank < 0 ? last : order === 'desc' ? last - 1 - rank : rank,
    );
    // A counting sort: it needs no comparison at all.
    const starts = new Uint32Array(last + 2);
    for (const row of rows) starts[slots[this.#places[row]] + 1]++;
    for (let slot = 1; slot < starts.length; slot++) starts[slot] += starts[slot - 1];
    const sorted = [...rows];
    for (const row of rows) sorted[starts[slots[this.#places[row]]]++] = row;
    return sorted;
  }
}

/** Each cell's place in ascending order, or -1 for an empty one. Texts follow what has a value. */
function ranksOf(cells: readonly Reading[][], collator: Intl.Collator): number[] {
  const keys = cells.map(([first]) => first?.order ?? first?.value ?? first?.text ?? '');
  const numbers = new Float64Array(keys.filter((key) => typeof key === 'number')).sort();
  const texts = keys.filter((key) => typeof key === 'string').sort(collator.compare);
  const textRanks = new Map(texts.map((text, index) => [text, numbers.length + index]));
  textRanks.delete('');
  return keys.map((key) =>
    typeof key === 'number' ? firstPlace(numbers, key) : (textRanks.get(key) ?? -1),
  );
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
  #kept: number[] = [];

  constructor(
    private readonly bckRows: readonly DatatableRow[],
    private readonly columns: readonly DatatableColumnConfig[],
    language: string,
  ) {
    this.#collator = new Intl.Collator(language);
  }

  /** The rows that pass the entries' filters, in the order of their sorts. Values are as they are sent. */
  filterRows(entries: readonly DatatableFilterColumn[]): DatatableRow[] {
    this.#kept = this.bckRows.map((_, row) => row);
    for (const alternatives of conditions(entries)) {
      const tests = alternatives.map((entry) => this.#testOf(entry));
      this.#kept = this.#kept.filter((row) => tests.some((passes) => passes(row)));
    }
    // The sort is stable, so the last one to run decides first.
    for (const { prop, order } of entries.filter(({ order }) => order).reverse()) {
      this.#kept = this.#column(prop).sort(this.#kept, order, this.#collator);
    }
    return this.#kept.map((row) => this.bckRows[row]);
  }

  /** Over the rows that the last filtering kept; nothing when none of them holds an amount. */
  sumTotals(prop: string): number | undefined {
    const column = this.#column(prop);
    let sum: number | undefined;
    for (const row of this.#kept) {
      for (const { value } of column.at(row)) if (value) sum = (sum ?? 0) + value;
    }
    // Binary fractions leave dust: 0.1 + 0.2 is not quite 0.3.
    return sum && Number(sum.toFixed(8));
  }

  #testOf({ prop, type, op, value }: DatatableFilterColumn) {
    const { read } = rulesOf(type);
    const text = op.case ? String(value).replaceAll('%', '') : String(value);
    // Part of a date is no date: "2024-03" must not become the first of March.
    const wanted = op.case && type === 'date' ? { text } : read(text);
    return this.#column(prop).passing(TESTS[op.name], wanted);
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

/** Each condition must hold, by one of its entries. Only the "=" entries of one column share one. */
function conditions(entries: readonly DatatableFilterColumn[]): DatatableFilterColumn[][] {
  const groups = new Map<unknown, DatatableFilterColumn[]>();
  for (const entry of entries.filter(({ value }) => value !== '')) {
    const key = entry.op.name === '=' ? entry.prop : entry;
    groups.set(key, [...(groups.get(key) ?? []), entry]);
  }
  return [...groups.values()];
}
