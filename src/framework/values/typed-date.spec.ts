import { ISO_MASK } from './date-formats';
import { readTypedDate } from './typed-date';

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 0, 15) }));
afterEach(() => void vi.useRealTimers());

const read = (text: string, mask: string, isTyping = false) =>
  readTypedDate(text, { mask, isTyping }).format(ISO_MASK);

it.each([
  ['5/3/26', 'DD-MM-YYYY', '2026-03-05'],
  ['5.3.2026', 'DD-MM-YYYY', '2026-03-05'],
  ['050326', 'DD-MM-YYYY', '2026-03-05'],
  ['05032026', 'DD-MM-YYYY', '2026-03-05'],
  ['2026-03-05', 'DD-MM-YYYY', '2026-03-05'],
  ['20-26-03-05', 'DD-MM-YYYY', '2026-03-05'],
  ['5/3/20', 'DD-MM-YYYY', '2020-03-05'],
  ['5/3/46', 'DD-MM-YYYY', '2046-03-05'],
  ['5/3/47', 'DD-MM-YYYY', '1947-03-05'],
  ['05-Mar-26', 'DD-MMM-YYYY', '2026-03-05'],
  ['2020-5', 'YYYY-MM', '2020-05-01'],
  ['3/2026', 'YYYY-MM', '2026-03-01'],
  ['5/3/226', 'DD-MM-YYYY', 'Invalid Date'],
  ['05-03-0226', 'DD-MM-YYYY', 'Invalid Date'],
  ['20-11-1203', 'DD-MM-YYYY', 'Invalid Date'],
  ['31/2/26', 'DD-MM-YYYY', 'Invalid Date'],
  ['5/3', 'DD-MM-YYYY', 'Invalid Date'],
  ['26-03-05', 'YYYY-MM-DD', 'Invalid Date'],
])('reads "%s" in %s as %s', (text, mask, day) => expect(read(text, mask)).toBe(day));

it('waits while the user may still be typing the year', () => {
  const years = ['5/3/26', '5/3/20', '050320'].map((text) => read(text, 'DD-MM-YYYY', true));
  expect(years).toEqual(['2026-03-05', 'Invalid Date', 'Invalid Date']);
});
