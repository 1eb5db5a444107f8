import { isEmpty } from '@framework/fields/field-values';
import { asText, folded } from '@framework/values/texts';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { CustomCurrencyPipe } from '@framework/pipes/display-pipes';
import { findOption } from '@framework/pipes/selector-pipes';
import { dateMask } from '@framework/values/date-formats';
import { fieldOf } from '@framework/values/field-of';
import { readDate, readInMask } from '@framework/values/read-date';
import { FIRST_YEAR, readTypedDate } from '@framework/values/typed-date';
import { isDataRecord, isDate } from '@framework/values/value-kinds';
import type { ColumnType, DatatableColumnConfig } from './grid-config';
import { withPattern, type DatatableOperator } from './operators';

type Column = Omit<DatatableColumnConfig, 'name' | 'prop'>;

/** A cell or a filter's value, made ready for comparing. */
export interface Reading {
  /** What pattern operators see, and all others where one side has no `value`. */
  text: string;
  value?: number;
  /** Where a filter's value is a period: its end. */
  last?: number;
  /** For sorting, where that is finer than `value`. */
  order?: number;
}

interface TypeRules {
  input: 'text' | 'number' | 'time' | 'domain' | 'choice';
  /** The ids of the operators on offer; all of them when absent. */
  operators?: readonly string[];
  /** The symbol of the operator that a filter starts with. */
  defaultOp: string;
  /** From the input to the wire, in a column without `internalPipe`. */
  toWire?: (value: unknown) => unknown;
  /** From the wire back to the input. */
  fromWire: (text: string, column: Column) => unknown;
  /** Without `column`, the value is a filter's. */
  read: (value: unknown, column?: Column) => Reading;
}

const EQUALITY = ['=', '!='];
/** One number with a decimal comma, as it is sent. */
export const hasDecimals = (text: string) => /^[^,]*,[^,]*$/.test(text);
const plainText = (value: unknown) => String(value ?? '');
const asItIs = (value: unknown): Reading => ({ text: plainText(value) });
const throughPipe = (text: string, { pipe }: Column) => (pipe ? pipe.transform(text) : text);
/** A column may show 37.8 as "37,80". The server keeps no such zeros, so a pattern finds nothing by them. */
const withoutLastZeros = (text: string) => text.replace(/[.,]0+$|(?<=[.,]\d*[1-9])0+$/, '');

function readNumber(value: unknown, column?: Column): Reading {
  const written = plainText(value).trim();
  // As the column shows it: to the currency pipe, the points of a text group thousands.
  const grouped = typeof value === 'string' && column?.pipe instanceof CustomCurrencyPipe;
  const text = withoutLastZeros(
    grouped ? written.replace(/[.\s]/g, '') : written.replace('.', ','),
  );
  const number = text ? Number(text.replace(',', '.')) : NaN;
  return Number.isFinite(number) ? { text, value: number } : { text: written };
}

/** In a filter, a year or a month stands for all its days. */
function readPeriod(text: string): Reading | undefined {
  const month = dateMask().match(/Y+|M+/g)?.join('-') ?? '';
  for (const mask of ['YYYY', month, 'YYYY-MM']) {
    const start = readInMask(text, mask);
    // "050326" is a day, and not May of the year 326.
    if (!start.isValid() || start.year() < FIRST_YEAR) continue;
    const end = start.endOf(mask === 'YYYY' ? 'year' : 'month');
    return { text, value: start.valueOf(), last: end.valueOf() };
  }
  return undefined;
}

/** A cell shows its day, so filters compare days. Sorting heeds the hour too. */
function readDay(value: unknown, column?: Column): Reading {
  const period = !column && typeof value === 'string' && readPeriod(value);
  if (period) return period;
  const date = readDate(value);
  const order = date.valueOf();
  if (Number.isNaN(order)) return asItIs(value);
  return {
    // Only pattern operators need it, and it costs more than the rest together.
    get text() {
      return date.format(dateMask());
    },
    value: new Date(order).setHours(0, 0, 0, 0),
    order,
  };
}

/** What a typed text names for days to be compared with: days, months or years. Nothing if it is none. */
export function readTypedDays(text: string): string | undefined {
  const mask = dateMask();
  const parts = text.split(',').map((part) => part.trim());
  const days = parts.filter(Boolean).map((part) => {
    const day = readTypedDate(part, { mask });
    return readPeriod(part) ? part : day.isValid() && day.format(mask);
  });
  return days.includes(false) ? undefined : days.join();
}

const TYPES: Record<ColumnType, TypeRules> = {
  text: {
    input: 'text',
    defaultOp: '~',
    fromWire: throughPipe,
    read: (value) => ({ text: folded(plainText(value)) }),
  },
  number: {
    input: 'number',
    defaultOp: '~',
    // With more commas it is a list, which another program has stored.
    fromWire: (text) => (hasDecimals(text) ? text.replace(',', '.') : text),
    read: readNumber,
  },
  date: { input: 'text', defaultOp: '~', fromWire: (text) => text, read: readDay },
  time: {
    input: 'time',
    operators: [...EQUALITY, '>', '<', '>=', '<='],
    defaultOp: '==',
    fromWire: throughPipe,
    read: (value, column) => asItIs(column?.pipe ? column.pipe.transform(value) : value),
  },
  domain: {
    input: 'domain',
    operators: EQUALITY,
    defaultOp: '==',
    toWire: (value) => fieldOf(value, 'value'),
    fromWire: (value) => new DomainValue({ value }),
    read: asItIs,
  },
  boolean: {
    input: 'choice',
    operators: EQUALITY,
    defaultOp: '==',
    // What another program has stored stays as it came until the user chooses.
    fromWire: (text, { internalPipe }) =>
      [true, false].find((one) =>
        [String(one), String(internalPipe?.transform(one))].includes(text),
      ) ?? text,
    read: asItIs,
  },
  select: {
    input: 'choice',
    operators: EQUALITY,
    defaultOp: '==',
    toWire: (value) => fieldOf(value, 'code'),
    // Several codes, or one that is no longer offered, stay as they came until the user chooses.
    fromWire: (text, { listValues = [] }) => findOption(listValues, text) ?? text,
    read: asItIs,
  },
};

export const rulesOf = (type: ColumnType = 'text'): TypeRules => TYPES[type] ?? TYPES.text;

export function filterOps(operators: readonly DatatableOperator[], type: ColumnType) {
  return operators.filter(({ id }) => rulesOf(type).operators?.includes(id) ?? true);
}

export function getDefaultOp(operators: readonly DatatableOperator[], type: ColumnType) {
  return operators.find(({ name }) => name === rulesOf(type).defaultOp) ?? operators[0];
}

/** 0 and false are values; a domain's "Todos" is none. */
export function holdsValue(value: unknown): boolean {
  return !isEmpty(value instanceof DomainValue ? value.value : (fieldOf(value, 'code') ?? value));
}

/** A filter's value as it is sent and stored; empty for no filter. */
export function parseFilterValue(value: unknown, op: DatatableOperator, column: Column): string {
  if (!holdsValue(value)) return '';
  const sent = column.internalPipe
    ? column.internalPipe.transform(value)
    : (rulesOf(column.type).toWire?.(value) ?? value);
  const isNoOption = column.type === 'select' && sent === '';
  const text = plainText(isNoOption ? value : sent);
  return withPattern(column.type === 'number' && op.case ? withoutLastZeros(text) : text, op);
}

/** A stored or a start-up value, without its pattern, as the column's filter field takes it. */
export function unparseFilterValue(value: unknown, column: Column): unknown {
  if (isEmpty(value)) return '';
  if (isDataRecord(value)) return value;
  const text = isDate(value) ? readDay(value).text : String(value);
  return rulesOf(column.type).fromWire(text, column);
}

/** What a cell holds: its value, or those of its list. */
export function valuesOf(cell: unknown): unknown[] {
  if (!Array.isArray(cell)) return [cell];
  return cell.map((element) => (isDataRecord(element) ? element['value'] : element));
}

/** The pipe of a text column gets a list whole; the others know single values only. */
export function cellText(cell: unknown, { pipe, type = 'text' }: Column): string {
  if (pipe && type === 'text') return asText(pipe.transform(cell));
  // To its pipe, no yes or no is the filter's choice of both.
  const isBlank = (value: unknown) => type === 'boolean' && isEmpty(value);
  return valuesOf(cell)
    .map((value) => (isBlank(value) ? '' : plainText(pipe ? pipe.transform(value) : value)))
    .join(', ');
}
