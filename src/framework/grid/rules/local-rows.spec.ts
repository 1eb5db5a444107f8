import { CustomCurrencyPipe } from '@framework/pipes/display-pipes';
import { dateMask, ISO_MASK } from '@framework/values/date-formats';
import type { DatatableFilterColumn } from './filter-column';
import type { DatatableColumnConfig } from './grid-config';
import { LocalRows } from './local-rows';
import { operatorTable } from './operators';

const COLUMNS: DatatableColumnConfig[] = [
  { name: '', prop: 'text' },
  { name: '', prop: 'amount', type: 'number', pipe: new CustomCurrencyPipe() },
  { name: '', prop: 'day', type: 'date' },
  { name: '', prop: 'paid', type: 'boolean' },
];
const ROWS = [
  { id: 'a', text: 'Évora', amount: 9, day: '2024-03-05', paid: true },
  { id: 'b', text: 'xAbCx', amount: '12,5', day: '01-12-2023', paid: false },
  { id: 'c', amount: '1.213', day: new Date(2024, 2, 5, 14), paid: true },
  { id: 'd', text: [{ value: 'Faro' }, 'Beja'], amount: '', paid: false },
];

/** Turns "amount > 10" into a filter, and "text asc" into a sort. */
function entriesOf(texts: string[]) {
  return texts.map((text, index): DatatableFilterColumn => {
    const [prop, symbol, ...words] = text.split(' ');
    const value = words.join(' ');
    const op = operatorTable().find(({ name }) => name === symbol);
    const { type = 'text' } = COLUMNS.find((column) => column.prop === prop)!;
    const order = (op ? '' : symbol) as '';
    return { index, name: '', prop, type, value, order, op: op ?? operatorTable()[0] };
  });
}

beforeEach(() => dateMask.set('DD-MM-YYYY'));
afterEach(() => dateMask.set(ISO_MASK));

it.each([
  [['text ~ %ABC%'], 'b'],
  [['text ^ be%'], 'd'],
  [['text | %ra'], 'a'],
  [['text !~ %f%', 'text !^ x%', 'text !@ %ra'], 'cd'],
  [['text == faro'], 'd'],
  [['amount > 10'], 'bc'],
  [['amount >= 12,5', 'amount <= 12.5'], 'b'],
  [['amount ~ %2,5%'], 'b'],
  [['amount | %2,50%'], 'b'],
  [['day == 5-3-2024'], 'ac'],
  [['day < 01-01-2024', 'day ~ %-%'], 'b'],
  [['day | %03-2024'], 'ac'],
  [['day ~ %2024-03%'], ''],
  [['day < 2024', 'day == 12-2023'], 'b'],
  [['day > 2023', 'day >= 2024-03'], 'ac'],
  [['day > 3/2024'], ''],
  [['day < 99'], ''],
  [['amount < -490'], ''],
  [['text <= zzz'], 'abd'],
  [['text = xabcx, evora'], 'ab'],
  [['text != xabcx,evora'], 'cd'],
  [['paid == false'], 'bd'],
  [['amount = 9', 'amount = 12,5', 'paid ! false'], 'a'],
  [['amount != 9', 'amount != 12,5'], 'cd'],
  [['amount == 9', 'amount == 12,5'], ''],
  [['text asc'], 'adbc'],
  [['text desc'], 'bdac'],
  [['amount desc'], 'cbad'],
  [['day desc'], 'cabd'],
  [['paid desc', 'amount desc'], 'cabd'],
])('%j leaves the rows %j', (entries, ids) => {
  const rows = new LocalRows(ROWS, COLUMNS, 'pt').filterRows(entriesOf(entries));
  expect(rows.map((row) => row['id']).join('')).toBe(ids);
});

it.each([
  [[], 1234.5],
  [['paid == false'], 12.5],
  [['text == beja'], undefined],
])('sums the rows that %j leaves to %j', (entries, sum) => {
  const rows = new LocalRows(ROWS, COLUMNS, 'pt');
  // The kept sum of earlier filters must not be used again.
  rows.filterRows(entriesOf(['paid == true']));
  rows.sumTotals('amount');
  rows.filterRows(entriesOf(entries));
  expect(rows.sumTotals('amount')).toBe(sum);
});

it('sums zeros to 0', () => {
  const rows = new LocalRows([{ amount: 0 }, { amount: '0,00' }], COLUMNS, 'pt');
  expect(rows.sumTotals('amount')).toBe(0);
});
