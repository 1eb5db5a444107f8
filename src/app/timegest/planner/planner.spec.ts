import dayjs from 'dayjs';
import { daysOf, movedTo, periodOf, type PeriodMode } from './periods';
import { teamIn, type TeamTreeNode } from './teams';

const bounds = (date: dayjs.Dayjs, mode: PeriodMode, firstWeekday: number) =>
  periodOf(date, mode, firstWeekday).map((day) => day.format('YYYY-MM-DD'));

describe('periods', () => {
  it.each([
    ['W', 1, '2024-12-30', '2025-01-05'],
    ['W', 0, '2024-12-29', '2025-01-04'],
    ['M', 1, '2025-01-01', '2025-01-31'],
    ['Y', 1, '2025-01-01', '2025-12-31'],
  ] as const)('%s around 2 January, weeks from day %i', (mode, firstWeekday, ...expected) => {
    expect(bounds(dayjs(new Date(2025, 0, 2)), mode, firstWeekday)).toEqual(expected);
  });

  it('lists the days of a week that crosses the year', () => {
    const { days, dates } = daysOf(periodOf(dayjs(new Date(2025, 0, 2)), 'W', 1));
    expect(days).toEqual([30, 31, 1, 2, 3, 4, 5]);
    expect([dates[0], dates[6]]).toEqual(['20241230', '20250105']);
  });

  it.each([
    [new Date(2026, 4, 31), 'month', 5, '2026-06-28'],
    [new Date(2026, 4, 10), 'month', 5, '2026-06-14'],
    [new Date(2023, 11, 31), 'year', 2026, '2026-12-27'],
  ] as const)('a week chosen by month or year ends inside it (%#)', (from, unit, value, last) => {
    expect(bounds(movedTo(dayjs(from), unit, value, 'W', 1), 'W', 1)[1]).toBe(last);
  });
});

describe('the team in a tree', () => {
  const leader = {
    nre: 1,
    children: [{ nre: '2', children: [{ nre: 4 }] }, { nre: '1' }, { nre: 3 }],
  };

  it.each<[string, TeamTreeNode, string[]]>([
    ['the root leads, once, and deeper levels are left out', leader, ['1', '2', '3']],
    [
      'under another root the first child leads',
      { nre: 9, children: [leader, { nre: 8 }] },
      ['1', '2', '3'],
    ],
    ['someone who leads nobody stands alone', { nre: '1' }, ['1']],
    ['another root without children has no team', { nre: 9 }, []],
    ['nor has a root without a number', { children: [leader] }, []],
  ])('%s', (_, root, expected) => {
    expect(teamIn(root, '1').map(({ nre }) => nre)).toEqual(expected);
  });
});
