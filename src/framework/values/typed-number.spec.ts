import { readTyped } from './typed-number';

it.each([
  ['45,90 €', '45.90'],
  ['€ 45.90', '45.90'],
  ['EUR 1.234,56', '1234.56'],
  ['1,234.56', '1234.56'],
  ['1 234 567,8', '1234567.8'],
  ['1.234.567', '1234567'],
  ['-0,5', '-0.5'],
  [',5', '0.5'],
  ['12,', '12'],
  ['012345678', '012345678'],
  ['1,234', '1.234'],
  ['0.125', '0.125'],
  ['1.234', undefined],
  ['1.23.4', undefined],
  ['1.234,5,6', undefined],
  ['45€90', undefined],
  ['12 a 15', undefined],
  ['1e3', undefined],
  ['-', undefined],
  [',', undefined],
])('reads "%s", where the comma is decimal, as %s', (text, number) => {
  expect(readTyped(text, ',')).toBe(number);
});

it('takes the point for decimal where the client writes it so', () => {
  expect(['1.234', '1,234'].map((text) => readTyped(text, '.'))).toEqual(['1.234', undefined]);
});
