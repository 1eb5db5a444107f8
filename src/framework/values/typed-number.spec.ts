import { numberError, readTyped, shownNumber } from './typed-number';

it.each([
  ['45,90 €', '45.90'],
  ['€ 45.90', '45.90'],
  ['EUR 1.234,56', '1234.56'],
  ['1,234.56', '1234.56'],
  ['1 234 567,8', '1234567.8'],
  ['1\u00a0250', '1250'],
  ['1 234,567', '1234.567'],
  ['1.234.567', '1234567'],
  ['-0,5', '-0.5'],
  ['- 5', '-5'],
  [',5', '0.5'],
  ['12,', '12'],
  ['012345678', '012345678'],
  ['1234,567', '1234.567'],
  ['0.125', '0.125'],
  ['1.234', undefined],
  ['1,234', undefined],
  ['12 50', undefined],
  ['1 17', undefined],
  ['1234 567', undefined],
  ['1.23.4', undefined],
  ['1.234,5,6', undefined],
  ['45€90', undefined],
  ['12 a 15', undefined],
  ['1e3', undefined],
  ['-', undefined],
  [',', undefined],
])('reads "%s" as %s', (text, number) => {
  expect(readTyped(text)).toBe(number);
});

it.each([
  ['1.234', ',', { numberUnclear: { ways: '1234 ou 1,2340' } }],
  ['12,345 €', '.', { numberUnclear: { ways: '12345 or 12.3450' } }],
  ['12 50', ',', { number: true }],
] as const)('shows both ways to write "%s", if it has two', (text, own, error) => {
  expect(numberError(text, own)).toEqual(error);
});

it.each([
  ['.5', '0,5'],
  ['-,5', '-0,5'],
  ['12.5', '12,5'],
  ['1.234,5', '1.234,5'],
])('shows the number "%s" as "%s"', (value, text) => {
  expect(shownNumber(value, ',')).toBe(text);
});
