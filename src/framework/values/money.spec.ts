import { formatMoney } from './money';

describe('formatMoney', () => {
  it.each([
    ['12345,5', 'EUR', '12 345,50 €'],
    ['12.50', 'GBP', '12,50 £'],
    [',5', 'EUR', '0,50 €'],
    [0, 'EUR', '0,00 €'],
    ['7', 'Euro', '7,00 Euro'],
    ['7', undefined, '7,00'],
    ['12 345,50', 'EUR', '12 345,50'],
    [undefined, 'EUR', ''],
  ])('shows %j in %j as %j', (amount, code, shown) => {
    expect(formatMoney(amount, code).replace(/\s/g, ' ')).toBe(shown);
  });
});
