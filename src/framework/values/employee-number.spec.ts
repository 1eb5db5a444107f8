import { partOf, sameEmployee } from './employee-number';

it.each([
  ['01007', 1007, true],
  ['0', 0, true],
  ['1007', '10070', false],
  ['A7', 'A07', false],
  ['', undefined, true],
  ['0', '', false],
])('whether employees %j and %j are one person: %s', (one, other, same) => {
  expect(sameEmployee(one, other)).toBe(same);
  expect(partOf({ [String(one)]: 'sua' }, String(other ?? ''))).toBe(same ? 'sua' : undefined);
});
