import { CustomBooleanPipe } from '@framework/pipes/display-pipes';
import { dateMask, ISO_MASK } from '@framework/values/date-formats';
import { cellText, parseFilterValue, readTypedDays } from './column-types';
import { operatorTable } from './operators';

afterEach(() => dateMask.set(ISO_MASK));

it.each([
  [undefined, ''],
  [null, ''],
  ['', ''],
  [false, 'Não'],
  [true, 'Sim'],
])('a yes/no cell that holds %j reads "%s"', (cell, text) => {
  const pipe = new CustomBooleanPipe();
  pipe.setLabels('Todos', 'Sim', 'Não');
  expect(cellText(cell, { type: 'boolean', pipe })).toBe(text);
});

it('an own "Todos" of a select column is no filter', () => {
  const all = { code: '', value: 'Todos' };
  expect(parseFilterValue(all, operatorTable()[0], { type: 'select', listValues: [all] })).toBe('');
});

it.each([
  ['050324', '05-03-2024'],
  ['032024, 2023', '032024,2023'],
  ['0324', undefined],
])('a date filter compares with "%s" as %j', (text, days) => {
  dateMask.set('DD-MM-YYYY');
  expect(readTypedDays(text)).toBe(days);
});
