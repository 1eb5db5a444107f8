import { DomainValue } from '@framework/lookups/domains/domain-value';
import {
  CustomBooleanPipe,
  CustomCurrencyPipe,
  CustomNumericPipe,
  CustomTimePipe,
} from '@framework/pipes/display-pipes';
import { OptionCodePipe } from '@framework/pipes/selector-pipes';
import { parseFilterValue, unparseFilterValue } from './column-types';
import { operatorTable, withoutPattern } from './operators';
import { DatatablePersonalFilter, toPersonalFilterList } from './personal-filter';
import { DatatablePreferences } from './preferences';

const CARD = { code: 'C', value: 'Cartão' };
const COLUMNS = {
  text: { type: 'text' },
  number: { type: 'number', pipe: new CustomCurrencyPipe(), internalPipe: new CustomNumericPipe() },
  date: { type: 'date' },
  time: { type: 'time', pipe: new CustomTimePipe(), internalPipe: new CustomTimePipe() },
  domain: { type: 'domain' },
  boolean: { type: 'boolean', pipe: new CustomBooleanPipe() },
  letter: { type: 'boolean', internalPipe: { transform: (yes) => (yes ? 'S' : 'N') } },
  select: {
    type: 'select',
    listValues: [CARD],
    internalPipe: new OptionCodePipe().over([CARD]),
  },
} satisfies Record<string, Parameters<typeof parseFilterValue>[2]>;

it.each([
  ['text', 'cn', '5% "$&"\\', '%5% "$&"\\%'],
  ['text', 'ew', '100%', '%100%'],
  ['number', 'gt', '1234.5', '1234,5'],
  ['number', 'eq', '0', '0'],
  ['date', 'cn', '03-2024', '%03-2024%'],
  ['time', 'le', '09:30', '09:30'],
  ['domain', 'ne', new DomainValue({ value: 'S' }), 'S'],
  ['boolean', 'eq', false, 'false'],
  ['boolean', 'eq', true, 'true'],
  ['boolean', 'eq', 'N', 'N'],
  ['letter', 'eq', false, 'N'],
  ['select', 'eq', CARD, 'C'],
  ['select', 'in', 'C,X', 'C,X'],
] as const)('a %s filter "%s" on %j is stored as %j, and comes back', (type, code, value, sent) => {
  const op = operatorTable().find(({ old }) => old === code)!;
  const rule = { prop: 'A', op, value: parseFilterValue(value, op, COLUMNS[type]) };
  const set = new DatatablePersonalFilter('', '', [rule, { ...rule, value: '' }]);
  const [{ columns }] = toPersonalFilterList({ FILTER: set.toJsonData().pv_filter });

  expect(columns).toEqual([{ prop: 'A', op: { old: code }, value: sent }]);
  expect(unparseFilterValue(withoutPattern(sent, op), COLUMNS[type])).toEqual(value);
});

it('lists a set that cannot be read, without rules', () => {
  expect(toPersonalFilterList([{ ID: 2, NAME: 'Velho', FILTER: '{"rules' }, 'x'])).toEqual([
    { id: '2', name: 'Velho', columns: [] },
  ]);
});

it('reads preferences, and writes them back in both forms', () => {
  const preferences = new DatatablePreferences({
    GRID: {
      ID: 4,
      NAME: 'G',
      PAGE_NUMBER: '3',
      PAGE_REG_NUMBER: '50',
      DENSITY_LEVEL: '1',
      SORTCOLUMN: 'FULL_NAME desc',
    },
    COLUMNS: [
      { ID: '8', PROP: 'NAME', INDEXORDER: '1', VISIBLE: 'N' },
      { ID: '7', PROP: 'FULL_NAME', INDEXORDER: '0', VISIBLE: 'Y' },
    ],
  });
  const fields: unknown[] = [];
  preferences.toFormData().forEach((value) => fields.push(value));

  expect(preferences.page).toBe(2);
  expect(fields.join('|')).toBe('4|G|3|50|1|7|FULL_NAME|0|Y||||8|NAME|1|N||||FULL_NAME desc');
  expect(preferences.toJsonData()).toMatchObject({
    pv_page_number: '3',
    pv_sortcolumn: 'FULL_NAME desc',
    parr_visible: ['Y', 'N'],
    parr_colmodelwidth: ['', ''],
  });
});

it.each([{}, 'Erro', { GRID: { PAGE_NUMBER: '0', PAGE_REG_NUMBER: '-5', DENSITY_LEVEL: 'x' } }])(
  'takes the defaults for the preferences %j',
  (record) => {
    const defaults = { id: '', page: 0, size: 10, density: -1, columns: [] };
    expect(new DatatablePreferences(record)).toMatchObject(defaults);
  },
);
