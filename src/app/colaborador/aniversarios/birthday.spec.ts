import dayjs from 'dayjs';
import { BirthdayList, nextBirthday } from './birthday';

it.each([
  ['1985.06.10', '2025-06-10', '2025-06-10'],
  ['85.06.09', '2025-06-10', '2026-06-09'],
  ['1985-12-31', '2025-06-10', '2025-12-31'],
  ['1985.01.01', '2025-12-31', '2026-01-01'],
  ['00.02.29', '2025-02-28', '2025-02-28'],
  ['00.02.29', '2027-03-01', '2028-02-29'],
  ['1985.02.31', '2025-06-10', undefined],
  ['', '2025-06-10', undefined],
])('who was born on "%s" has, seen from %s, the next birthday on %s', (born, today, expected) => {
  const next = nextBirthday(born, dayjs(`${today}T15:30`));
  expect(next && dayjs(next).format('YYYY-MM-DD')).toBe(expected);
});

it('lists the nearest first, one day by employee number, and those without a date last', () => {
  const born = (days: number) => dayjs().add(days, 'day').format('[1984].MM.DD');
  const { lista } = new BirthdayList(
    [
      { NRE: 1 },
      { NRE: 2, BIRTHDAY: born(-2) },
      { NRE: '100', BIRTHDAY: born(0) },
      { NRE: '99', BIRTHDAY: born(0), FOTO_URL: 'f.png' },
    ],
    'http://hr/',
  );
  expect(lista.map(({ cadNre }) => cadNre)).toEqual(['99', '100', '2', '1']);
  expect(lista.slice(0, 2).map(({ fotoUrl }) => fotoUrl)).toEqual(['http://hr/f.png', '']);
});
