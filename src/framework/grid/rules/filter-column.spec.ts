import { DatatableFilterColumnList, type DatatableFilterColumn } from './filter-column';
import { operatorTable } from './operators';

const OPERATORS = operatorTable();

/** Turns "A eq 12" into a filter, and "A cn  asc" into a sort. Column N contains numbers. */
function listOf(...entries: string[]) {
  return new DatatableFilterColumnList(
    entries.map((entry, index): DatatableFilterColumn => {
      const [prop, code, value = '', order = ''] = entry.split(' ');
      const op = OPERATORS.find(({ old }) => old === code)!;
      const type = prop === 'N' ? 'number' : 'text';
      return { index, prop, name: prop.toLowerCase(), type, op, value, order: order as '' };
    }),
  );
}

it.each([
  ['equal values join in a list', ['A eq x', 'A eq y'], 'A x,y in'],
  ['"contains" joins its patterns', ['A cn %x%', 'A cn %y%'], 'A %x%,%y% like'],
  ['an "eq" after an "in" joins its list', ['A in x,y', 'A eq z'], 'A x,y,z in'],
  ['so does a "ne" after a "ni"', ['A ni x', 'A ne z', 'A eq y'], 'A x,z not in A y in'],
  ['a lone value with a comma is no list', ['N eq 12,5', 'A ne a,b'], 'N 12,5 = A a,b !='],
  ['nor is one beside others', ['N in 12,5', 'N eq 3', 'N ni 7,5'], 'N 12,5 = N 3 in N 7,5 !='],
  ['a stored list of numbers stays one', ['N in 1,2,3'], 'N 1,2,3 in'],
  ['others pass one by one', ['N gt 0', 'N gt 2', 'A bw x%'], 'N 0 > N 2 > A x% like'],
  ['a sort alone is no filter', ['A cn  desc'], 'A desc'],
  ['a sorted filter goes twice', ['A cn %x%', 'A cn  asc'], 'A %x% like A %x% like A asc'],
])('to a procedure, %s', (_, entries, sent) => {
  const params = listOf(...entries).toData(OPERATORS);
  expect(params.flatMap(Object.values).join(' ')).toBe(sent);
});

it('sends to "node" by label, each list filter for itself and last', () => {
  const list = listOf('A ne x', "A eq d'y", 'C cn  asc', 'B gt 1', 'B gt  desc', 'D cn %%');
  expect(list.toJsonData(OPERATORS)).toEqual({
    filters: [
      { name: 'B', value: '1', op: '>' },
      { name: 'A', value: "d'y", op: 'in' },
      { name: 'A', value: 'x', op: 'not in' },
    ],
    orders: ['B desc', 'C asc'],
  });
});

it('exports each column, sort and total once, and no filter without a value', () => {
  const list = listOf('A cn', 'N cn', 'N gt 1', 'N lt 9', 'N cn  desc');
  const definitions = { A: { name: 'a', type: 'text' }, N: { name: 'n', type: 'number' } };
  expect(list.toXlsxData(OPERATORS)).toEqual({
    parr_filters: ['N', 'N'],
    parr_op: ['>', '<'],
    parr_order: ['N desc'],
    parr_value: ['1', '9'],
    parr_cols_tot: ['N'],
    definitions,
  });
  expect(list.toXlsxDataNode(OPERATORS)).toMatchObject({
    filters: [{ value: '1' }, { value: '9' }],
    orders: ['N desc'],
    cols_tot: ['N'],
    definitions,
  });
});
