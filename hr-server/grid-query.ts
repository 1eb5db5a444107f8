import { parametersOf } from './data/parameters';
import { refuse, type Call } from './route';
import type { Cell } from './workbook';

// Filters, sorts and pages the rows of data grids, for procedure and REST calls alike.

export type GridRow = Record<string, Cell>;

export interface GridTable {
  /** The columns that aren't text. Dates are stored as "2026-03-14". */
  types?: Record<string, 'number' | 'date'>;
  rows: GridRow[];
}

export interface GridQuery {
  filters: { name: string; op: string; value: string }[];
  /** Each like "DESCR asc". */
  orders: string[];
}

/**
 * Returns a grid's rows, or throws a refusal if the caller may not see them. `employee` is the
 * request's `pv_cad_nre`.
 */
export type GridSource = (call: Call, employee: string) => GridTable;

/** The grids that can be exported, by the route pattern of the call that loads their rows. */
export const gridSources = new Map<RegExp, GridSource>();

const texts = (list: unknown) => [list ?? []].flat().map(String);
const isEmpty = (cell: Cell): cell is '' | null | undefined => cell == null || cell === '';
const collator = new Intl.Collator('pt');

/** Reads the query of a procedure call, which sends it as parallel lists. */
export function procedureQuery(list: (name: string) => unknown): GridQuery {
  const [values, ops] = [texts(list('parr_value')), texts(list('parr_op'))];
  return {
    filters: texts(list('parr_filters')).map((name, i) => ({ name, op: ops[i], value: values[i] })),
    orders: texts(list('parr_order')),
  };
}

export function restQuery({ filters, orders }: Call['body']): GridQuery {
  return {
    filters: (Array.isArray(filters) ? filters : []).map((filter) => ({
      name: String(filter?.name),
      op: String(filter?.op),
      value: String(filter?.value),
    })),
    orders: texts(orders),
  };
}

/** A cell as the user sees it: with a decimal comma, or in the organisation's date mask. */
export function shown(call: Call, table: GridTable, name: string, cell: Cell): string {
  if (isEmpty(cell)) return '';
  const type = table.types?.[name];
  if (type === 'number') return String(cell).replace('.', ',');
  if (type !== 'date') return String(cell);
  const mask =
    call.session?.kind === 'node'
      ? call.org.uiConfig['dateFormat']
      : parametersOf(call.org).get('FW_DATE_MASK');
  return /^d/i.test(String(mask)) ? String(cell).split('-').reverse().join('-') : String(cell);
}

/** The rows that pass every filter, sorted. Empty cells come last. */
export function runQuery(call: Call, table: GridTable, { filters, orders }: GridQuery): GridRow[] {
  const tests = filters.map((filter) => ({ name: filter.name, test: testOf(call, table, filter) }));
  const sorts = orders.map((order) => order.split(' '));
  return table.rows
    .filter((row) => tests.every(({ name, test }) => test(row[name])))
    .sort((a, b) => {
      for (const [name, direction] of sorts) {
        const [x, y] = [a[name], b[name]];
        const order =
          isEmpty(x) || isEmpty(y)
            ? Number(isEmpty(x)) - Number(isEmpty(y))
            : compare(x, y) * (direction === 'desc' ? -1 : 1);
        if (order) return order;
      }
      return 0;
    });
}

/** The reply to a procedure call: one page, whose first row also has the count and the sums. */
export function procedureRows(call: Call, table: GridTable) {
  const rows = runQuery(call, table, procedureQuery(call.list));
  const sums = call.list('parr_cols_tot').map((name) => {
    const sum = rows.reduce((total, row) => total + (Number(row[name]) || 0), 0);
    return [`FW_SUM_${name}`, shown(call, table, name, Number(sum.toFixed(2)))];
  });
  const records = pageOf(call, table, rows, call.param('pv_nr_records'), call.param('pv_nr_page'));
  Object.assign(records[0] ?? {}, { FW_GRID_ROWS: String(rows.length) }, Object.fromEntries(sums));
  return { records };
}

/** The reply to a REST call: one page, whose first row also has the count. */
export function restRows(call: Call, table: GridTable) {
  const rows = runQuery(call, table, restQuery(call.body));
  const page = pageOf(call, table, rows, call.body['nRecords'], call.body['nPage']);
  Object.assign(page[0] ?? {}, { totaltablerows: rows.length });
  return page;
}

/** One page of the rows, or all of them if `size` is missing. */
function pageOf(call: Call, table: GridTable, rows: GridRow[], size: unknown, page: unknown) {
  const length = Number(size) || rows.length;
  const start = (Math.max(Number(page) || 1, 1) - 1) * length;
  return rows.slice(start, start + length).map((row) => {
    const typed = Object.keys(table.types ?? {});
    return { ...row, ...Object.fromEntries(typed.map((n) => [n, shown(call, table, n, row[n])])) };
  });
}

function compare(a: NonNullable<Cell>, b: NonNullable<Cell>): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b;
  return collator.compare(String(a).toLowerCase(), String(b).toLowerCase());
}

/** A filter's value in the column's type, or NaN, which equals nothing. */
function readFilterValue(type: string | undefined, cell: Cell, text: string): string | number {
  if (typeof cell === 'number') return text.trim() ? Number(text.replace(',', '.')) : NaN;
  if (type !== 'date') return text;
  const parts = text.trim().split(/[-/.]/);
  const date = (parts[0].length === 4 ? parts : parts.reverse()).map((p) => p.padStart(2, '0'));
  return /^\d{4}-\d\d-\d\d$/.test(date.join('-')) ? date.join('-') : NaN;
}

/** "%" stands for any text. No regular expression: a caller could make one run for minutes. */
function isLike(text: string, pattern: string): boolean {
  const [first, ...rest] = pattern.split('%');
  const last = rest.pop();
  if (last === undefined) return text === first;
  let at = text.startsWith(first) ? first.length : -1;
  for (const part of rest) {
    const found = at < 0 ? -1 : text.indexOf(part, at);
    at = found < 0 ? -1 : found + part.length;
  }
  return at >= 0 && text.length - last.length >= at && text.endsWith(last);
}

function testOf(call: Call, table: GridTable, { name, op, value }: GridQuery['filters'][number]) {
  const against = (cell: Cell, text = value) => {
    const wanted = readFilterValue(table.types?.[name], cell, text);
    return isEmpty(cell) || Number.isNaN(wanted) ? NaN : compare(cell, wanted);
  };
  const isIn = (cell: Cell) => value.split(',').some((one) => against(cell, one.trim()) === 0);
  const patterns = value.toLowerCase().split(/(?<=%),(?=%)/);
  const matches = (cell: Cell) =>
    !isEmpty(cell) &&
    patterns.some((pattern) => isLike(shown(call, table, name, cell).toLowerCase(), pattern));
  const test = new Map<string, (cell: Cell) => boolean>([
    ['=', (cell) => against(cell) === 0],
    ['!=', (cell) => against(cell) !== 0],
    ['>', (cell) => against(cell) > 0],
    ['<', (cell) => against(cell) < 0],
    ['>=', (cell) => against(cell) >= 0],
    ['<=', (cell) => against(cell) <= 0],
    ['in', isIn],
    ['not in', (cell) => !isIn(cell)],
    ['like', matches],
    ['not like', (cell) => !matches(cell)],
  ]).get(op);
  if (test) return test;
  throw refuse(call, `O operador ${op} não existe.`, `There is no operator ${op}.`);
}
