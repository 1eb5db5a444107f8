import { OptionCodePipe, OptionTextPipe } from './selector-pipes';

const OPTIONS = [
  { code: 'A', value: 'Active' },
  { code: 0, value: 'None' },
];

it.each([
  ['A', 'Active', 'A'],
  ['Active', 'Active', 'A'],
  [{ code: 'A' }, 'Active', 'A'],
  ['0', 'None', 0],
  ['B', '', ''],
  [null, '', ''],
])('the option of %j shows as %j and is sent as %j', (value, shown, sent) => {
  expect(new OptionTextPipe().over(OPTIONS).transform(value)).toBe(shown);
  expect(new OptionCodePipe().transform(value, OPTIONS)).toBe(sent);
});
