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
  /**
   * Compared by operators such as "contains", and by all others if neither the cell nor the filter
   * has a `value`.
   */
  text: string;
  value?: number;
  /** The end of the period, if a filter's value is a month or a year. */
  last?: number;
  /** The value to sort by, if it differs from `value`: a date with its time. */
  order?: number;
}

interface TypeRules {
  input: 'text' | 'number' | 'time' | 'domain' | 'choice';
  /** The ids of the operators on offer; all of them when absent. */
  operators?: readonly string[];
  /** The symbol of the operator that a filter starts with. */
  defaultOp: string;
  /** Turns the input's value into the one to send, if the column has no `internalPipe`. */
  toWire?: (value: unknown) => unknown;
  /** Turns a sent value back into the input's value. */
  fromWire: (text: string, column: Column) => unknown;
  /** Prepares a cell for comparing, or, without `column`, a filter's value. */
  read: (value: unknown, column?: Column) => Reading;
}

const EQUALITY = ['=', '!='];
/**
 * Whether a number filter's stored text has one comma, and so counts as a decimal number. Several
 * commas mean a list.
 */
export const hasDecimals = (text: string) => /^[^,]*,[^,]*$/.test(text);
const plainText = (value: unknown) => String(value ?? '');
const asItIs = (value: unknown): Reading => ({ text: plainText(value) });
const throughPipe = (text: string, { pipe }: Column) => (pipe ? pipe.transform(text) : text);
/** A column may show 37.8 as "37,80", but the server searches in "37,8", without the last zero. */
const withoutLastZeros = (text: string) => text.replace(/[.,]0+$|(?<=[.,]\d*[1-9])0+$/, '');

function readNumber(value: unknown, column?: Column): Reading {
  const written = plainText(value).trim();
  // The currency pipe reads the points in a text as thousands separators, so do the same here.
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

/** A cell shows only the day, so filters compare days. Sorting also uses the time. */
function readDay(value: unknown, column?: Column): Reading {
  const period = !column && typeof value === 'string' && readPeriod(value);
  if (period) return period;
  const date = readDate(value);
  const order = date.valueOf();
  if (Number.isNaN(order)) return asItIs(value);
  return {
    // A getter, since formatting is slow, and only operators such as "contains" need the text.
    get text() {
      return date.format(dateMask());
    },
    value: new Date(order).setHours(0, 0, 0, 0),
    order,
  };
}

/**
 * Reads a typed list of days, months or years, separated by commas, for a filter that compares
 * dates. Undefined if a part is none of these.
 */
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
    // Several commas mean a list. Users can't type one, but a stored or initial filter may have it.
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
    // Any other text stays until the user makes a choice: another program may have stored it.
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
    // Several codes, or one that is no longer an option, stay until the user makes a choice.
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

/** Whether there is a value to filter by: also 0 and false, but not a domain's "Todos" (all). */
export function holdsValue(value: unknown): boolean {
  return !isEmpty(value instanceof DomainValue ? value.value : (fieldOf(value, 'code') ?? value));
}

/** A filter's value as the server gets and stores it, or "" for no filter. */
export function parseFilterValue(value: unknown, op: DatatableOperator, column: Column): string {
  if (!holdsValue(value)) return '';
  const sent = column.internalPipe
    ? column.internalPipe.transform(value)
    : (rulesOf(column.type).toWire?.(value) ?? value);
  const isNoOption = column.type === 'select' && sent === '';
  const text = plainText(isNoOption ? value : sent);
  return withPattern(column.type === 'number' && op.case ? withoutLastZeros(text) : text, op);
}

/**
 * Turns the value of a stored filter, or of one in `startUpFilters`, into the filter field's value.
 * Remove a stored value's "%" first, with `withoutPattern`.
 */
export function unparseFilterValue(value: unknown, column: Column): unknown {
  if (isEmpty(value)) return '';
  if (isDataRecord(value)) return value;
  const text = isDate(value) ? readDay(value).text : String(value);
  return rulesOf(column.type).fromWire(text, column);
}

/** The values of a cell: a single one, or all of its list. */
export function valuesOf(cell: unknown): unknown[] {
  if (!Array.isArray(cell)) return [cell];
  return cell.map((element) => (isDataRecord(element) ? element['value'] : element));
}

/** The pipe of a text column gets a cell's whole list. Other pipes get each value on its own. */
export function cellText(cell: unknown, { pipe, type = 'text' }: Column): string {
  if (pipe && type === 'text') return asText(pipe.transform(cell));
  // For an empty value, the pipe would return the label of the filter's choice "all".
  const isBlank = (value: unknown) => type === 'boolean' && isEmpty(value);
  return valuesOf(cell)
    .map((value) => (isBlank(value) ? '' : plainText(pipe ? pipe.transform(value) : value)))
    .join(', ');
}
